#!/usr/bin/env python3
"""Checks that what the documents name exists: links, and the words in backticks of the guides."""
import pathlib
import re
import unittest

ROOT = pathlib.Path(__file__).parent.parent
WORD = re.compile(r'[A-Za-z_]\w+')
# Programs' own options, and names that a build makes up.
ELSEWHERE = re.compile(r'gtest_\w+|test_\w+|[A-Z]+')

SOURCES = '', '.cmake', '.cpp', '.csv', '.h', '.json', '.lua', '.py', '.toml', '.txt'


def files():
    folders = (ROOT / name for name in ('bench', 'cmake', 'content', 'docs', 'schema', 'src', 'tests', 'tools'))
    return [path for path in [*ROOT.glob('*'), *(path for folder in folders for path in folder.rglob('*'))]
            if path.is_file() and '__pycache__' not in path.parts]


def unknown(text, known):
    """The names that a document has in backticks, outside its examples, and that stand nowhere else."""
    text = re.sub(r'```.*?```', '', text, flags=re.S)
    words = {word for span in re.findall(r'`([^`\n]+)`', text) for word in WORD.findall(re.sub(r'/tmp/\S+', '', span))}
    return sorted(word for word in words if not ELSEWHERE.fullmatch(word) and not known(word))


class DocumentsTest(unittest.TestCase):
    maxDiff = None

    def test_what_they_name_exists(self):
        everything = files()
        documents = [path for path in everything if path.suffix == '.md']
        text = '\n'.join([*map(str, everything), *(path.read_text(errors='ignore') for path in everything
                                                  if path.suffix in SOURCES or 'schema' in path.parts)])
        words = set(WORD.findall(text))
        found = []
        for document in documents:
            own = document.read_text()
            found += [f'{document.relative_to(ROOT)}: nothing is called {word}'
                      for word in unknown(own, lambda word: word in words or word in text)]
            found += [f'{document.relative_to(ROOT)}: {link} does not exist' for link in re.findall(r'\]\(([^)#:]+)(?:#[^)]*)?\)', own)
                      if not (document.parent / link).exists()]
        self.assertEqual('', '\n'.join(found))

    def test_an_old_name_is_found(self):
        self.assertEqual(['OldLamp'], unknown('`OldLamp::Light(NAME)` and `NewLamp`', {'NewLamp', 'Light'}.__contains__))


if __name__ == '__main__':
    unittest.main()
