/** What each page begins with: little enough to run, and to ask the service, while the program is still being compiled. */
import { askEarlyForDesk } from './shell/api/early'

if (/^#?\/?desk(?![\w-])/.test(location.hash)) askEarlyForDesk()
void import('./program')
