export { useSmsCode } from './useSmsCode'
