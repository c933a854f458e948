// Settings of this installation, read when the app starts. They replace the values of the build, for example:
// window.settings = { userCenter: 'https://user.example.com', mainErp: 'https://erp.example.com' }
// All names: src/settings.ts
