import { readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join, normalize } from 'node:path'
import { fileURLToPath } from 'node:url'

/** Files of the sample take precedence over those of the package. */
const FOLDERS = ['dist-sample', 'dist']

const TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.xml': 'text/xml',
}

export interface Site {
  address: string
  close(): void
}

/** Serves the built sample on this machine. Port 0 picks any free one. `checkout` is where it was built. */
export async function serve(port: number, checkout = '.'): Promise<Site> {
  const server = createServer(async ({ url = '/' }, response) => {
    const path = normalize(new URL(`http://localhost/${url}`).pathname) // cannot lead out of the folders
    const body = await readFirst(checkout, path === '/' ? '/login.html' : path)
    response.writeHead(body ? 200 : 404, {
      'Content-Type': `${TYPES[extname(path) || '.html'] ?? 'text/plain'}; charset=utf-8`,
      'Cache-Control': 'no-store',
    })
    response.end(body)
  })
  await new Promise<void>((listening, failed) => {
    server.once('error', failed).listen(port, '127.0.0.1', listening)
  })
  const address = `http://localhost:${(server.address() as AddressInfo).port}/`
  return { address, close: () => server.close() }
}

async function readFirst(checkout: string, path: string): Promise<Buffer | undefined> {
  for (const folder of FOLDERS) {
    const body = await readFile(join(checkout, folder, path)).catch(() => undefined)
    if (body) return body
  }
  return undefined
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const site = await serve(Number(process.env['PORT'] ?? 8080)).catch(() => serve(0))
  console.log(`The sample runs at ${site.address} (any user name, password "welcome")`)
}
