"""Files that outlive a failing machine, in a folder that several games may share."""
import contextlib
import fcntl
import itertools
import os
import sys
import threading


class NotKept(OSError):
    """The disk is full, or takes nothing for another reason."""


class FolderLock:
    """Lets one request in at a time, of all the servers that keep their players in the folder."""

    def __init__(self, folder=None):
        self.own, self.path, self.file = threading.Lock(), folder and folder / "lock", None
        if folder:
            folder.mkdir(parents=True, exist_ok=True)

    def __enter__(self):
        self.own.acquire()
        try:
            if self.path:
                self.file = open(self.path, "w")
                fcntl.flock(self.file, fcntl.LOCK_EX)
        except OSError:  # a disk that fails for a moment
            self.own.release()
            raise

    def __exit__(self, *_):
        if self.path:
            self.file.close()  # which unlocks it
        self.own.release()


def stamp(path):
    """Differs once somebody has written the file; None if there is none."""
    with contextlib.suppress(FileNotFoundError):
        info = path.stat()
        return info.st_mtime_ns, info.st_ino, info.st_size


def before(path):
    """The file as it was before it was last written."""
    return path.with_suffix(".before")


def write_whole(path, text):
    """Never leaves half a file, also when the power fails."""
    path.parent.mkdir(parents=True, exist_ok=True)
    new = path.with_suffix(".new")
    with open(new, "w", encoding="utf-8") as file:
        file.write(text)
        file.flush()
        os.fsync(file.fileno())
    with contextlib.suppress(OSError):  # there is none yet, or the disk knows no links
        kept = path.with_suffix(".kept")
        kept.unlink(missing_ok=True)
        os.link(path, kept)
        os.replace(kept, before(path))
    os.replace(new, path)


def put_aside(path, error):
    """A damaged file stays for whoever can mend it, under a name that nothing writes to."""
    names = (path.with_suffix(f".damaged{number or ''}") for number in itertools.count())
    aside = next(name for name in names if not name.exists())
    os.replace(path, aside)
    print(f"{error}; the file is now called {aside.name}", file=sys.stderr, flush=True)
    return aside
