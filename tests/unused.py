#!/usr/bin/env python3
"""Finds functions and constants of headers that nothing else names, headers that nothing else includes, and settings
of the game that neither it nor its server reads.
tests/unused.txt lists those that wait for a screen or a script; it may only shrink."""
import collections
import pathlib
import re
import tempfile
import unittest

ROOT = pathlib.Path(__file__).parent.parent
LIST = 'tests/unused.txt'
# Where names stand: in code, in the lists and the generator that more code is written from, in layouts and scripts.
SOURCES = ('src/**/*.h', 'src/**/*.cpp', 'tests/**/*.h', 'tests/**/*.cpp', 'bench/**/*.cpp', 'schema/**/*.*',
           'tools/**/*.cpp', 'tools/gen/*.py', 'content/panels/**/*.json', 'content/scripts/**/*.lua',
           'src/**/*.lua')
SETTINGS = 'content/tables/*/constantTemplateVO.csv'
SETTINGS_TABLE = re.compile(r'^table constantTemplateVO\b.*\n((?:  .*\n|\n)*)', re.M)
COLUMN = re.compile(r'^  (\w+) \w+(?:\[\])?(?: |$)', re.M)
READERS = 'src/**/*.cpp', 'src/**/*.h', 'content/scripts/**/*.lua', 'tools/gameserver/**/*.py'
INCLUDE = re.compile(r'#include "(.*?)"')
# Formatted code begins a declaration on a line of its own, with the type before the name.
FUNCTION = r'(?!(?:return|throw|else|new|delete|co_\w+) )[\w\[][\w:<>,&*\[\] ]*[ &*](?:\w+::)*(\w+)\('
DECLARED = {'.h': re.compile('^ *' + FUNCTION, re.M), '.cpp': re.compile('^' + FUNCTION, re.M)}
CONSTANTS = re.compile(r'^ *(?:(?:static|inline) )*constexpr ([^;(]*)', re.M)
CONSTANT = re.compile(r'(\w+)(?:\[\w*\])?(?: =|\{)')
# The compiler calls these.
COROUTINE = re.compile(r'await_\w+|return_\w+|\w+_suspend|get_return_object|unhandled_exception')


def unused(root):
    named, declared = collections.Counter(), collections.Counter()
    offered, headers, included = set(), set(), set()
    for path in (path for pattern in SOURCES for path in root.glob(pattern)):
        text = path.read_text(encoding='utf-8')
        if path.suffix in DECLARED:
            text = re.sub(r'//.*', '', text)
        included.update(name for name in INCLUDE.findall(text) if root / 'src' / name != path.with_suffix('.h'))
        named.update(re.findall(r'\w+', text))
        if path.suffix not in DECLARED or not path.is_relative_to(root / 'src'):
            continue
        names = DECLARED[path.suffix].findall(text)
        if path.suffix == '.h':
            headers.add(str(path.relative_to(root / 'src')))
            names += [name for some in CONSTANTS.findall(text) for name in CONSTANT.findall(some)]
            offered.update(names)
        declared.update(names)
    return headers - included | {name for name in offered
                                 if named[name] == declared[name] and not COROUTINE.fullmatch(name)}


def misfitting_settings(root):
    """Those that nothing reads, and those that are read and have no value."""
    read = {word for pattern in READERS for path in root.glob(pattern)
            for word in re.findall(r'\w+', path.read_text(encoding='utf-8'))}
    settings = {line.split(',')[0] for path in root.glob(SETTINGS) for line in path.read_text().splitlines()[1:]}
    known = {column for path in root.glob('schema/tables/*.tbl') for text in SETTINGS_TABLE.findall(path.read_text(encoding='utf-8'))
             for column in COLUMN.findall(text)}
    return settings - read, known & read - settings


def faults(root):
    unread, unset = misfitting_settings(root)
    found, listed = unused(root) | unread, set((root / LIST).read_text().split())
    return ([f'{name}: is read, but {SETTINGS} has no value for it' for name in sorted(unset)] +
            [f'{name}: nothing else names it; use it or remove it' for name in sorted(found - listed)] +
            [f'{name}: is used or gone; remove it from {LIST}' for name in sorted(listed - found)])


class UnusedTest(unittest.TestCase):
    maxDiff = None

    def test_what_is_there_is_used(self):
        self.assertEqual('', '\n'.join(faults(ROOT)))

    def test_what_nothing_names_is_found(self):
        with tempfile.TemporaryDirectory() as folder:
            root = pathlib.Path(folder)
            for path, text in {
                    'src/a.h': 'constexpr int kUsed = 1, kUnused = 2;\nstruct A {\n  static int Used(int a = 1);\n'
                               '  void Unused() const;  // unlike Unused()\n  void Handler();\n'
                               '  int Listed() { return Used(kUsed); }\n};\n',
                    'src/a.cpp': '#include "a.h"\nvoid A::Unused() const {\n  return Used();\n}\nint A::Used(int) {}\n',
                    'content/panels/a.json': '{"onClick": "/:Handler"}',
                    'content/tables/a/constantTemplateVO.csv': 'column,value\nUsed,1\nsold,2\nunread,3\n',
                    'tools/gameserver/rules/a.py': 'constants().sold + constants().lost',
                    'schema/tables/a.tbl': 'table constantTemplateVO  # one row\n  sold int  # how many\n  lost int\n  other int\n',
                    LIST: 'Listed\nGone\n'}.items():
                (root / path).parent.mkdir(parents=True, exist_ok=True)
                (root / path).write_text(text)
            self.assertEqual(['lost', 'Unused', 'a.h', 'kUnused', 'unread', 'Gone'], [fault.split(':')[0] for fault in faults(root)])


if __name__ == '__main__':
    unittest.main()
