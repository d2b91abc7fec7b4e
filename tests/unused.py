#!/usr/bin/env python3
"""Finds functions and constants of headers that nothing else names, headers that nothing else includes, component
classes that no layout, script or other class names, panels that nothing opens, and settings of the game that neither it
nor its server reads, and texts that nothing names. tests/unused.txt lists those that wait for a screen, a script or the
server, and what letters of older players still name; it may only shrink. The
component classes among them stand apart, in files or folders with the name `waiting`. tests/only_tested.txt lists what
only tests name: it waits, too, or is there for them."""
import collections
import functools
import pathlib
import re
import tempfile
import unittest

ROOT = pathlib.Path(__file__).parent.parent
LIST, TESTED = 'tests/unused.txt', 'tests/only_tested.txt'
# Where names stand: in code, in the lists and the generator that more code is written from, in layouts and scripts.
GAME = ('src/**/*.h', 'src/**/*.cpp', 'schema/**/*.*', 'tools/**/*.cpp', 'tools/gen/*.py', 'content/panels/**/*.json',
        'content/scripts/**/*.lua', 'src/**/*.lua')
TESTS = 'tests/**/*.h', 'tests/**/*.cpp', 'bench/**/*.cpp'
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
CODE, LAYOUTS = ('src/**/*.h', 'src/**/*.cpp'), 'content/panels/**/*.json'
SCRIPTS, LISTS = ('content/scripts/**/*.lua', 'src/**/*.lua'), ['schema/**/*.*']
COMPONENT = re.compile(r'\bComponentClass<(\w+)[,>][^;(]*(?:\("(\w+)")?')
# What a class says of itself: its definition, its registration and its methods.
OWN = (r'^( *)(?:class|struct) {0}\b[^;{{]*\{{(?:\}}|.*?^\1\}});|(?:class|struct) {0};|\bComponentClass<{0}\b[^;]*;|'
       r'^\S[^\n;]*\b{0}::~?\w+\([^;]*?(?:\{{[^\n]*\}}\n|.*?^\}}\n)')
# A panel's registration with its sample, up to the next line that begins at the margin, and its class.
PANEL_CLASS = r'^const PanelClass<.*?;\n(?=\S|\n)'
PANEL_OWN = re.compile(PANEL_CLASS + r'|^const Panel(?:Sample|Pages)\b.*?;\n(?=\S|\n)|\bPanelOf<panels::\w+', re.M | re.S)
PANEL_CLASS = re.compile(PANEL_CLASS, re.M | re.S)
PANEL = re.compile(r'\bpanels::(\w+)')
LISTED_PANEL = re.compile(r'^(?:folder (\w+)|  (\w+)(?: as (\w+))?\()', re.M)
SERVER = 'tools/gameserver/**/*.py', 'tools/gameserver/**/*.json'
PLACES = (LAYOUTS, *SCRIPTS, 'content/tables/**/*.csv', *SERVER)
TEXTS = 'content/texts/English*/*.txt'
TEXT_KEY = re.compile(r'^([^#=\n]+?) *=', re.M)
QUOTED = re.compile(r'"((?:[^"\\\n]|\\.)*)"|\'((?:[^\'\\\n]|\\.)*)\'')
# The compiler calls these.
COROUTINE = re.compile(r'await_\w+|return_\w+|\w+_suspend|get_return_object|unhandled_exception')


@functools.cache
def text_of(path):
    text = path.read_text(encoding='utf-8')
    return re.sub(r'//.*', '', text) if path.suffix in DECLARED else text


def words_of(root, patterns):
    return {word for pattern in patterns for path in root.glob(pattern) for word in re.findall(r'\w+', text_of(path))}


def waits(path):
    return 'waiting' in (path.stem, path.parent.name)


def unused(root, sources=GAME + TESTS):
    named, declared = collections.Counter(), collections.Counter()
    offered, headers, included = set(), set(), set()
    for path in (path for pattern in sources for path in root.glob(pattern)):
        text = text_of(path)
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


def only_tested(root):
    """But for what stands among the waiting ones."""
    waiting = {word for path in root.glob('src/**/*.h') if waits(path) for word in re.findall(r'\w+', text_of(path))}
    return {name for name in unused(root, GAME) - unused(root) - waiting if not waits(pathlib.Path(name))}


def components(root):
    """Those that nobody uses, with their files, and what is used though it stands among the waiting ones. A layout counts
    only if something names it. The engine may offer more than this game takes."""
    code = [path for pattern in CODE for path in root.glob(pattern)]
    layouts = {path.stem: set(re.findall(r'\w+', text_of(path))) - {path.stem} for path in root.glob(LAYOUTS)}
    texts = {word for path in code for text in re.findall(r'"[^"\n]*"', text_of(path)) for word in re.findall(r'\w+', text)}
    scripts = words_of(root, SCRIPTS)
    asked_for = texts.union(scripts, words_of(root, LISTS), *layouts.values())
    named = scripts.union(*(words for name, words in layouts.items() if set(re.findall(r'\w+', name)) <= asked_for))
    users = collections.defaultdict(list)
    for path in code:
        for word in set(re.findall(r'\w+', text_of(path))):
            users[word].append(path)
    idle = {}
    busy = {header for path in code if not waits(path) for header in INCLUDE.findall(text_of(path)) if waits(pathlib.Path(header))}
    for path in (path for path in code if not path.is_relative_to(root / 'src/engine')):
        for name, alias in COMPONENT.findall(text_of(path)):
            own = re.compile(OWN.format(name), re.M | re.S)
            if {name, alias} & named:
                busy.update([name] if waits(path) else [])
            elif not any(re.search(rf'\b{name}\b', own.sub('', text_of(user))) for user in users[name]):
                idle[name] = path
    return idle, busy


def unopened(root):
    """Panels that neither code nor a layout, script, table or the server leads to."""
    built, named = set(), set()
    for text in (text_of(path) for pattern in CODE for path in root.glob(pattern)):
        built.update(name for own in PANEL_CLASS.findall(text) for name in PANEL.findall(own))
        text = PANEL_OWN.sub('', text)
        named.update(PANEL.findall(text), re.findall(r'"(\w+/\w+)', text))
    named.update(place for pattern in PLACES for path in root.glob(pattern) for place in re.findall(r'\b\w+/\w+', text_of(path)))
    folder = ''
    for new_folder, asset, name in LISTED_PANEL.findall(text_of(root / 'schema/panels.list')):
        folder = new_folder or folder
        if f'{folder}/{asset}' in named:
            built.discard(name or asset)
    return built - named


def unnamed_texts(root):
    """But for those whose names are put together of what something names, a number and an ending."""
    def quoted(*patterns):
        return {one or other for pattern in patterns for path in root.glob(pattern) for one, other in QUOTED.findall(text_of(path))}
    made = quoted(*CODE, *SCRIPTS, SERVER[0])
    endings = {''} | {part for text in made for part in (text, *text.split('}')[1:]) if re.fullmatch(r'_\w+|[A-Z][a-z]+', part)}
    named = made | quoted('content/**/*.json', SERVER[1]) | words_of(root, LISTS)
    named.update(cell for path in root.glob('content/tables/**/*.csv') for cell in re.split('[,"\n]', text_of(path)))
    named.update([part for text in named for part in re.split(r'[|,;:{]|\W+', text)])

    def is_made_up(key):
        return any(key[:at] in named and re.sub(r'^\d+', '', key[at:]) in endings for at in range(3, len(key)))
    keys = {key for path in root.glob(TEXTS) for key in TEXT_KEY.findall(path.read_text(encoding='utf-8'))}
    return {key for key in keys - named if not is_made_up(key)}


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
    idle, busy = components(root)
    found, listed = unused(root) | unread | idle.keys() | unopened(root) | unnamed_texts(root), set((root / LIST).read_text().split())
    probed, known = only_tested(root), set((root / TESTED).read_text().split())
    return ([f'{name}: nothing uses it yet; let it stand in a file `waiting` beside {path.name}'
             for name, path in sorted(idle.items()) if not waits(path)] +
            [f'{name}: is used; let it no longer stand among those that wait' for name in sorted(busy)] +
            [f'{name}: is read, but {SETTINGS} has no value for it' for name in sorted(unset)] +
            [f'{name}: nothing else names or opens it; use it or remove it' for name in sorted(found - listed)] +
            [f'{name}: is used or gone; remove it from {LIST}' for name in sorted(listed - found)] +
            [f'{name}: only tests name it; use it, or add it to {TESTED} if they need it' for name in sorted(probed - known)] +
            [f'{name}: not only tests name it; remove it from {TESTED}' for name in sorted(known - probed)])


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
                               '  int Listed() { return Used(kUsed); }\n  int Probed();\n  int Seen();\n};\n',
                    'tests/a_test.cpp': 'Probed() + Seen()',
                    'src/a.cpp': '#include "a.h"\nvoid A::Unused() const {\n  return Used();\n}\nint A::Used(int) {}\n',
                    'src/b.cpp': 'class Lamp : public Component {\n  void Light() {}\n};\nclass Post : public Component {};\n'
                                 'class Cell : public Component {};\nclass Grid : public Component {\n  Field<Cell> cell;\n};\n'
                                 'const ComponentClass<Lamp, &Lamp::Light> a;\nconst ComponentClass<Post> b;\n'
                                 'const ComponentClass<Cell> c;\nconst ComponentClass<Grid> d("Row");\n',
                    'src/waiting.cpp': 'class Bell : public Component {};\nconst ComponentClass<Bell> a;\n'
                                       'class Horn : public Component {};\nconst ComponentClass<Horn> b;\n',
                    'src/doors.cpp': 'class Hall : public PanelOf<panels::Hall> {};\nconst PanelClass<Hall> a(panels::Hall);\n'
                                     'const PanelSample b(panels::Hall, {.args = [] {\n  return Args{1};\n}});\n\n'
                                     'void Enter() {\n  Open(panels::Shop);\n}\nconst PanelClass<Shop> c(panels::Shop);\n'
                                     'const PanelClass<Mail, &Mail::Send> d(\n    panels::Mail);\n',
                    'content/panels/a.json': '{"onClick": "/:Handler", "opens": "City/Gate", '
                                             '"components": [{"type": "Row"}, {"type": "Bell"}]}',
                    'content/panels/spare.json': '{"components": [{"type": "Lamp"}]}',
                    'content/texts/English/a.txt': '# a note = here\nTitle = A\nTitle_Red = B\nDay7 = C\nDay7th = D\nLetterText = E\n',
                    'src/texts.cpp': 'Join("Day", 7) + "Title" + Join(title, "_Red")',
                    'tools/gameserver/mail.py': 'send("Letter", f"{title}Text")',
                    'schema/panels.list': 'a()\nfolder City\n  Hall()\n  Shop()\n  Gate as Mail()\n',
                    'content/tables/a/constantTemplateVO.csv': 'column,value\nUsed,1\nsold,2\nunread,3\n',
                    'tools/gameserver/rules/a.py': 'constants().sold + constants().lost',
                    'schema/tables/a.tbl': 'table constantTemplateVO  # one row\n  sold int  # how many\n  lost int\n  other int\n',
                    LIST: 'Listed\nGone\nPost\nHorn\n', TESTED: 'Seen\nUsed\n'}.items():
                (root / path).parent.mkdir(parents=True, exist_ok=True)
                (root / path).write_text(text)
            self.assertEqual(['Lamp', 'Post', 'Bell', 'lost', 'Day7th', 'Hall', 'Lamp', 'Unused', 'a.h', 'kUnused', 'unread', 'Gone',
                              'Probed', 'Used'],
                             [fault.split(':')[0] for fault in faults(root)])


if __name__ == '__main__':
    unittest.main()
