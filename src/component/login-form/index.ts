export { default as LoginForm } from './LoginForm.vue'
