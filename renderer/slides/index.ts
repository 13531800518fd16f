export { refuseSlides } from './refuseSlides'
