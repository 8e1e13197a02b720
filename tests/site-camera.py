"""Serves films as a camera does: /live to all at once, /recording to each from its start. A line on its input cuts all
lines; it prints how many are watching."""

import sys

import gi

gi.require_version('Gst', '1.0')
gi.require_version('GstRtspServer', '1.0')
from gi.repository import GLib, Gst, GstRtspServer  # noqa: E402

Gst.init(None)
server = GstRtspServer.RTSPServer(address='127.0.0.1', service='0')
for name in 'live', 'recording':
    factory = GstRtspServer.RTSPMediaFactory(shared=name == 'live')
    factory.set_launch(f'( filesrc location={sys.argv[1]}/{name}.mp4 ! qtdemux ! rtph264pay name=pay0 )')
    server.get_mount_points().add_factory(f'/{name}', factory)

watching = 0


def count(more):
    global watching
    watching += more
    print(watching, flush=True)


def welcome(_, client):
    count(1)
    client.connect('closed', lambda _: count(-1))


def cut(*_):
    sys.stdin.readline()
    server.client_filter(lambda *_: GstRtspServer.RTSPFilterResult.REMOVE)
    return True


server.connect('client-connected', welcome)
GLib.io_add_watch(sys.stdin, GLib.PRIORITY_DEFAULT, GLib.IOCondition.IN, cut)
server.attach(None)
print(server.get_bound_port(), flush=True)
GLib.MainLoop().run()
