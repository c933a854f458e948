/** The stand-in server: a standard Request in, a Response out, so that tests call it without a port. */
export async function handle(request: Request): Promise<Response> {
  const { pathname } = new URL(request.url)
  return Response.json({ Succeed: false, Data: null, Message: `${pathname} is not served` })
}
