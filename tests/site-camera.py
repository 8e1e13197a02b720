"""Serves the films of a folder as a camera does: live.mp4 to all at once, any other to each from its start. A line on its
input cuts all lines; it prints how many are watching."""

import pathlib
import sys

import gi

gi.require_version('Gst', '1.0')
gi.require_version('GstRtspServer', '1.0')
from gi.repository import GLib, Gst, GstRtspServer  # noqa: E402

Gst.init(None)
server = GstRtspServer.RTSPServer(address='127.0.0.1', service='0')
for film in pathlib.Path(sys.argv[1]).glob('*.mp4'):
    picture = 'video_0 ! queue ! rtph264pay name=pay0'
    if film.stem == 'h265':
        picture = 'video_0 ! queue ! rtph265pay name=pay0 film.audio_0 ! queue ! rtpmp4gpay name=pay1'
    factory = GstRtspServer.RTSPMediaFactory(shared=film.stem == 'live')
    factory.set_launch(f'( filesrc location={film} ! qtdemux name=film film.{picture} )')
    server.get_mount_points().add_factory(f'/{film.stem}', factory)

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
