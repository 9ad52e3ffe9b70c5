import { Pipe, PipeTransform } from '@angular/core';

const FILES = '/_app_file_';
const CONTENT = '/_app_content_';

/** The address under which the page can show a file of the phone; any other address stays as it is. */
export function webviewPath<T>(path: T): T | string {
  if (typeof path !== 'string') return path;
  if (path.startsWith('/')) return `${location.origin}${FILES}${path}`;
  if (path.startsWith('file://')) return location.origin + path.replace('file://', FILES);
  if (path.startsWith('content://')) return location.origin + path.replace('content:/', CONTENT);
  return path;
}

@Pipe({ name: 'webviewPath' })
export class WebviewPathPipe implements PipeTransform {
  readonly transform = webviewPath;
}
