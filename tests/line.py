"""A line that delays, loses and cuts, between a game and a server on this machine.

The game runs in a network of its own, where everything on 127.0.0.1 is this relay. Its traffic goes through a socket in the file system to
the line's owner, who does with it what a bad line would.
"""
import asyncio
import os
import pathlib
import random
import socket as sockets
import subprocess
import sys
import threading


def like_a_phones(socket):
    """A loopback's packets are so large that a sender would have megabytes on the way, where a phone's line holds a few dozen kilobytes."""
    socket.setsockopt(sockets.IPPROTO_TCP, sockets.TCP_MAXSEG, PACKET)
    socket.setsockopt(sockets.SOL_SOCKET, sockets.SO_RCVBUF, BUFFER)
    return socket


BUFFER, PACKET = 1 << 14, 1400


class Direction:
    """Up or down, with all connections of the game."""

    def __init__(self):
        self.carried = 0  # bytes
        self.free_at = 0


class Line:
    """Of one game. All its times are seconds, and may be changed at any moment."""

    def __init__(self, socket):
        self.socket = socket
        self.delay = self.jitter = self.loss = 0
        self.rate = None  # bytes a second, each way; none: as many as come
        self.is_cut = False
        self.up, self.down = Direction(), Direction()
        self.loop = asyncio.new_event_loop()
        threading.Thread(target=self.loop.run_forever, daemon=True).start()
        asyncio.run_coroutine_threadsafe(asyncio.start_unix_server(self.carry, socket), self.loop).result()

    def through(self, ports, command):
        """The command that starts a game at the other end."""
        return ["unshare", "--map-root-user", "--net", sys.executable, __file__, str(self.socket), ",".join(map(str, ports)), *map(str, command)]

    async def carry(self, reader, writer):
        port = int(await reader.readline())
        while self.is_cut:
            await asyncio.sleep(0.05)
        far = like_a_phones(sockets.socket())
        far.setblocking(False)
        try:
            await self.loop.sock_connect(far, ("127.0.0.1", port))
        except OSError:
            far.close()
            return writer.close()
        far_reader, far_writer = await asyncio.open_connection(sock=far, limit=BUFFER)
        await asyncio.gather(self.pump(reader, far_writer, self.up), self.pump(far_reader, writer, self.down))

    async def pump(self, reader, writer, direction):
        """Data come whole and in order, as over any TCP line: what is lost comes late."""
        waiting = asyncio.Queue()

        async def read():
            # On a slow line the connections take turns, packet by packet.
            while data := await reader.read(PACKET if self.rate else BUFFER):
                direction.carried += len(data)
                held = self.delay + random.uniform(-self.jitter, self.jitter) + (0.2 + self.delay if random.random() < self.loss else 0)
                if self.rate:
                    direction.free_at = max(direction.free_at, self.loop.time()) + len(data) / self.rate
                    await asyncio.sleep(direction.free_at - self.loop.time())
                waiting.put_nowait((self.loop.time() + max(held, 0), data))

        async def write():
            while True:
                due, data = await waiting.get()
                while self.is_cut or self.loop.time() < due:
                    await asyncio.sleep(0.02 if self.is_cut else due - self.loop.time())
                if data is None:
                    return
                writer.write(data)
                await writer.drain()

        writing = asyncio.ensure_future(write())
        try:
            await read()
        except OSError:
            pass
        waiting.put_nowait((0, None))
        try:
            await writing
        except OSError:
            pass
        writer.close()


async def forward(socket, ports):
    async def carry(reader, writer, port):
        far_reader, far_writer = await asyncio.open_unix_connection(socket)
        far_writer.write(f"{port}\n".encode())

        async def pump(source, target):
            try:
                while data := await source.read(1 << 16):
                    target.write(data)
                    await target.drain()
            except OSError:
                pass
            target.close()

        await asyncio.gather(pump(reader, far_writer), pump(far_reader, writer))

    for port in ports:
        door = like_a_phones(sockets.socket())
        door.bind(("127.0.0.1", port))
        await asyncio.start_server(lambda reader, writer, port=port: carry(reader, writer, port), sock=door)
    print("ready", flush=True)
    await asyncio.Event().wait()


if __name__ == "__main__":
    socket, ports, *command = sys.argv[1:]
    if command:
        subprocess.run(["ip", "link", "set", "lo", "up"], check=True)
        # The relay ends with the game, whose process this one becomes.
        relay = subprocess.Popen(["setpriv", "--pdeathsig", "KILL", sys.executable, pathlib.Path(__file__), socket, ports],
                                 stdin=subprocess.DEVNULL, stdout=subprocess.PIPE)
        relay.stdout.readline()
        os.execvp(command[0], command)
    asyncio.run(forward(socket, [int(port) for port in ports.split(",")]))
