// Run once before the stories: none tests yesterday's application, also when it is started by itself.
export { buildWhenStale as setup } from '../build.ts'
