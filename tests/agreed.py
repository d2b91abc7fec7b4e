"""What is agreed with the servers, which read columns and fields by their order alone. A file beside this one has the
digest of each table or message."""
import hashlib
import pathlib


def digest(layout):
    return hashlib.sha256(repr(layout).encode()).hexdigest()[:8]


def changed(now, kept):
    """The names of those that a server would read wrongly, by the layouts of today and the kept digests."""
    return sorted(name for name, known in kept.items() if name not in now or digest(now[name]) != known)


def kept(name):
    lines = pathlib.Path(__file__).with_name(name).read_text(encoding="utf-8").splitlines()
    return dict(line.split() for line in lines)
