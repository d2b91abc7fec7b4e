#!/usr/bin/env python3
"""Checks that docs/topics.md names each topic once, that its files have that name everywhere, and what else it is called there."""
import collections
import pathlib
import re
import tempfile
import unittest

ROOT = pathlib.Path(__file__).parent.parent
FOLDERS = 'src/data', 'src/features', 'tests/features', 'content/panels'
# Here a topic may have several files or folders that begin with its name, as mines.py and mines_raids.py.
FILES = ('tests/data/*', 'tests/gameserver/*_test.py', 'tools/gameserver/rules/*.py', 'tools/gameserver/answers/*',
         'tools/gameserver/players/*/*', 'content/texts/*/*.txt', 'content/tables/*', 'schema/tables/*')
# What all topics share has tests, too.
SHARED = 'src/data/*.h', 'tools/gameserver/*.py', 'tools/gameserver/rules/people/*.py'
# Here stand the names that it has in messages, tables and classes.
USES = 'src/*/{}', 'content/*/{}*', 'tools/gameserver/rules/{}*.py'


def names_in(cell):
    return re.findall(r'`(\w+)`', cell)


def of_others(root, row):
    """The names of a row that none of its topics uses."""
    places = [place for topic in names_in(row[2]) for pattern in USES for place in root.glob(pattern.format(topic))]
    files = [path for place in places for path in (place, *place.rglob('*')) if path.is_file()]
    used = '\n'.join(path.name + path.read_text(errors='ignore') for path in files).lower()
    return [name for name in names_in(row[3]) if name.lower() not in used]


def faults(root):
    rows = [line.split('|') for line in (root / 'docs/topics.md').read_text().splitlines() if line.startswith('| ')]
    named = collections.Counter(name for row in rows for name in names_in(row[2]))
    found = [f'{name}: docs/topics.md names it {count} times' for name, count in sorted(named.items()) if count > 1]
    found += [f'{name}: the topic beside which docs/topics.md has it uses no such name' for row in rows for name in of_others(root, row)]
    for folder in FOLDERS:
        found += [f'{folder}/{path.name}: no topic of docs/topics.md has this folder'
                  for path in sorted((root / folder).glob('*')) if path.is_dir() and path.name not in named]
    names = [*named, *(path.stem for pattern in SHARED for path in root.glob(pattern))]
    belongs = re.compile(rf'({"|".join(names)})(_\w+)?(\.\w+)?')
    return found + [f'{path.relative_to(root)}: its name begins with no topic of docs/topics.md'
                    for pattern in FILES for path in sorted(root.glob(pattern))
                    if not belongs.fullmatch(path.name) and path.name != '__pycache__']


class TopicsTest(unittest.TestCase):
    maxDiff = None

    def test_each_topic_has_one_name(self):
        self.assertEqual('', '\n'.join(faults(ROOT)))

    def test_a_wrong_name_is_found(self):
        with tempfile.TemporaryDirectory() as folder:
            root = pathlib.Path(folder)
            for path in ('docs/topics.md', 'src/data/mines/a.h', 'src/data/mirror.h', 'src/features/pits/a.h', 'tests/data/mirror_test.cpp',
                         'tests/data/modes/a.cpp', 'tools/gameserver/rules/mines_raids.py', 'tools/gameserver/rules/minesweeper.py',
                         'tools/gameserver/players/veteran/mines.json', 'tools/gameserver/players/veteran/gear.json',
                         'tools/gameserver/answers/rewards.json', 'content/panels/social/A.json', 'content/tables/mines_maps/MineralVO.csv',
                         'content/tables/events/A.csv', 'content/texts/English/mines.txt', 'content/texts/Arabic/side_modes.txt'):
                (root / path).parent.mkdir(parents=True, exist_ok=True)
                (root / path).touch()
            (root / 'docs/topics.md').write_text('| the mining war | `mines` | `Mineral`, `Quarry` |\n')
            self.assertEqual(['Quarry', 'src/features/pits', 'content/panels/social', 'tests/data/modes',
                              'tools/gameserver/rules/minesweeper.py', 'tools/gameserver/answers/rewards.json',
                              'tools/gameserver/players/veteran/gear.json', 'content/texts/Arabic/side_modes.txt',
                              'content/tables/events'], [fault.split(':')[0] for fault in faults(root)])


if __name__ == '__main__':
    unittest.main()
