#!/usr/bin/env python3
"""Checks that every language says all that English says, with the same values and colours, in letters that the
fonts have, and that no text and no neighbour of the local server uses a word which the glossary in content/README.md has replaced. With names of languages it looks at these only; --missing prints what they lack as lines to translate."""
import collections
import json
import pathlib
import re
import struct
import sys

content = pathlib.Path(__file__).parent.parent / 'content'
MARKS = re.compile(r'\{\d+[^}|]*\}|\{\d+(?=:[^}]*\|)|\[[^\]]*\]')


def marks(text):
    """The values and colours of a text. A counted word has other forms in each language."""
    return collections.Counter(mark.rstrip('}') for mark in MARKS.findall(text))


def read(folder):
    texts = {}
    for path in sorted(folder.glob('*.txt')):
        for line in path.read_text(encoding='utf-8').splitlines():
            key, found, text = line.partition('=')
            if found and not line.startswith('#'):
                if (key := key.strip()) in texts:
                    sys.exit(f'{folder.name}/{path.name}: {key} is there twice')
                texts[key] = (text.strip(), path.name)
    return texts


def letters(font):
    """The characters of a font's table of segments."""
    data = font.read_bytes()
    tables = {data[at:at + 4]: struct.unpack_from('>I', data, at + 8)[0]
              for at in range(12, 12 + 16 * struct.unpack_from('>H', data, 4)[0], 16)}
    cmap = tables[b'cmap']
    found = set()
    for entry in range(struct.unpack_from('>H', data, cmap + 2)[0]):
        at = cmap + struct.unpack_from('>I', data, cmap + 8 + 8 * entry)[0]
        kind = struct.unpack_from('>H', data, at)[0]
        if kind == 12:
            for group in range(struct.unpack_from('>I', data, at + 12)[0]):
                first, last = struct.unpack_from('>2I', data, at + 16 + 12 * group)
                found.update(range(first, last + 1))
        elif kind == 4:
            double = struct.unpack_from('>H', data, at + 6)[0]
            lasts = struct.unpack_from(f'>{double // 2}H', data, at + 14)
            firsts = struct.unpack_from(f'>{double // 2}H', data, at + 16 + double)
            for first, last in zip(firsts, lasts):
                found.update(range(first, last + 1))
    return found


def replaced_words():
    """What the last column of the glossary names: "a, b" or "a (key, key)", where texts of those keys may say it.
    An English word stands for its other forms, too."""
    lines = (content / 'README.md').read_text(encoding='utf-8').partition('| thing |')[2].split('\n\n')[0].splitlines()
    for line in lines[2:]:
        for word, allowed in re.findall(r'([^,()]+?)(?: \(([^)]*)\))?(?:, |$)', line.split('|')[-2].strip()):
            pattern = rf'\b{re.escape(word)}(e?s|e?d|ing)?\b' if word.isascii() else re.escape(word)
            yield word, re.compile(pattern, re.I), tuple(allowed.split(', ')) if allowed else ()


MANY = 50  # so many that are missing aren't named one by one
arguments = sys.argv[1:]
missing = '--missing' in arguments
drawn = set().union(*(letters(font) for font in content.glob('fonts/*.ttf')))
# Chinese has a font for texts and one for headings, which look different.
chinese = set.intersection(*(letters(font) for font in content.glob('fonts/*SC-*.ttf')))
drawn = {letter for letter in drawn if letter < 0x2e80 or letter in chinese}
languages = [name for name in arguments if name != '--missing'] or sorted(
    folder.name for folder in (content / 'texts').iterdir()
    if folder.name.split('_')[0] != 'English')
faults = []
for language in languages:
    _, update, _ = language.partition('_GameUpdate')
    english, texts = read(content / 'texts' / f'English{update}'), read(content / 'texts' / language)
    lacking = english.keys() - texts.keys()
    if len(lacking) > MANY and not missing:
        faults.append(f'{language} lacks {len(lacking)} texts, which tests/languages.py --missing {language} prints')
    for key, (text, file) in english.items():
        if key in lacking:
            if missing or len(lacking) <= MANY:
                faults.append(f'{file}: {key} = {text}' if missing else f'{language}/{file}: {key} is missing')
            continue
        said, said_in = texts[key]
        where = f'{language}/{said_in}: {key}'
        if marks(text) != marks(said):
            faults.append(f'{where} has other values or colours than "{text}"')
        if strange := {letter for letter in said if ord(letter) not in drawn and letter.isprintable()}:
            faults.append(f'{where} has letters that no font has: {"".join(sorted(strange))}')
        if said_in != file:
            faults.append(f'{where} belongs to {file}')
    faults += [f'{language}/{file}: {key} is not in English' for key, (_, file) in texts.items() if key not in english]
chat = (content.parent / 'tools' / 'gameserver' / 'translations.json').read_text(encoding='utf-8')
spoken = [text for said in json.loads(chat).items() for text in (said[0], *said[1].values())]
for word, pattern, allowed in replaced_words():
    faults += [f'translations.json says "{word}", which the glossary replaces: {text}' for text in spoken if pattern.search(text)]
    for folder in (content / 'texts').iterdir():
        faults += [f'{folder.name}/{file}: {key} says "{word}", which the glossary replaces'
                   for key, (text, file) in read(folder).items() if pattern.search(text) and not key.startswith(allowed or '\0')]
print('\n'.join(faults))
sys.exit(bool(faults))
