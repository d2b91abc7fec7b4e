"""Reads the lists in schema/, and writes what is generated from them.

A list is lines of words. "..." keeps blanks inside one word, # starts a note that ends with the line, and
lines indented below another line belong to it:

    table HeroTemplateVO key heroID     # one row a hero
      heroID int
      skill int -> SkillTemplateVO
"""
import pathlib
import re
import sys

WORD = re.compile(r'\s*(?:"((?:[^"\\]|\\.)*)"|(#.*)|([^\s"]+))')


class ListError(Exception):
    pass


class Line:
    """One line with its words, its note ("" for none) and the lines that belong to it."""

    def __init__(self, file, number, words, note):
        self.file, self.number, self.words, self.note = file, number, words, note
        self.lines = []

    def error(self, text):
        return ListError(f"{self.file}:{self.number}: {text}")

    def option(self, name, default=None):
        """The word after `name`, as in `key heroID`."""
        if name not in self.words:
            return default
        place = self.words.index(name) + 1
        if place == len(self.words):
            raise self.error(f"nothing follows {name}")
        return self.words[place]


def split(text, error):
    """The words of a line, and its note."""
    words, note, place = [], "", 0
    text = text.rstrip()
    while place < len(text):
        match = WORD.match(text, place)
        if not match:
            raise error("a quote is never closed")
        quoted, comment, plain = match.groups()
        if comment is not None:
            note = comment[1:].strip()
        else:
            words.append(plain if plain is not None else re.sub(r"\\(.)", r"\1", quoted))
        place = match.end()
    return words, note


def read(path):
    """The lines of one file that stand at its left edge; the others hang below them."""
    top, open_lines = [], []
    for number, text in enumerate(pathlib.Path(path).read_text(encoding="utf-8").splitlines(), 1):
        line = Line(path, number, [], "")
        line.words, line.note = split(text, line.error)
        if not line.words:
            continue
        indent = len(text) - len(text.lstrip(" "))
        if text[indent] == "\t":
            raise line.error("indent with blanks, not with a tab")
        while open_lines and open_lines[-1][0] >= indent:
            open_lines.pop()
        if indent and not open_lines:
            raise line.error("an indented line with nothing above it")
        (open_lines[-1][1].lines if open_lines else top).append(line)
        open_lines.append((indent, line))
    return top


def read_all(folder, pattern):
    """The lines of all files that match, in the order of the file names."""
    return [line for path in sorted(pathlib.Path(folder).glob(pattern)) for line in read(path)]


written = set()


def write(path, text):
    """Leaves an unchanged file alone, so that nothing is compiled again for it."""
    path = pathlib.Path(path)
    written.add(path)
    if path.exists() and path.read_text(encoding="utf-8") == text:
        return
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(text, encoding="utf-8")


def run(generate):
    """A generator as a program: FOLDER [NUMBER ...]. The mark tells that it has run; cmake/lists.cmake needs it never to change."""
    folder, numbers = pathlib.Path(sys.argv[1]), map(int, sys.argv[2:])
    try:
        generate(folder, *numbers)
    except ListError as error:
        sys.exit(str(error))
    # Whoever still includes what is gone from the lists hears of it here, too, not only in a new build folder.
    for place in {path.parent for path in written} - {folder}:
        for old in set(place.iterdir()) - written:
            if old.is_file():
                old.unlink()
    write(folder / f"{pathlib.Path(sys.argv[0]).name}.done", "")
