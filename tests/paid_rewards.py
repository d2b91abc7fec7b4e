#!/usr/bin/env python3
"""Checks that the local server pays what tables promise: each column of rewards that a screen reads, a rule reads, too."""
import collections
import pathlib
import re
import sys

sys.dont_write_bytecode = True
root = pathlib.Path(__file__).resolve().parent.parent
sys.path.insert(0, str(root / 'tools/gen'))
import tables  # noqa: E402

PRICE = re.compile('cost|need|ingredient')  # groups of the same kind that players pay

PAID_BY = {'send_prize'}  # rules/mail.py reads the rewards of the rows that it is given


def words_of(folder, *endings):
    files = [path for ending in endings for path in (root / folder).rglob(ending)]
    return [set(re.findall(r'\w+', path.read_text(encoding='utf-8'))) for path in files]


def promises(table):
    """The names under which each of a table's rewards is read."""
    for group in table.groups:
        if group.type == 'Reward' and not PRICE.match(group.name):
            yield group.name, {group.name} | {column.member for row in group.rows for column in row}
    for column in table.columns:
        if column.type == 'string' and column.name.endswith('Reward'):
            yield column.name, {column.member}


rows = tables.load()
uses = collections.Counter(column.member for table in rows.values() for column in table.columns)
client, rules = words_of('src', '*.cpp', '*.h'), words_of('tools/gameserver', '*.py')


def is_read(files, table, names):
    """By a file that names the table, or its beginning where the rest is added. A name of its own is enough."""
    known = {table, f'{table}DataCenter', table.removesuffix('TemplateVO')}
    return any(words & (names | PAID_BY) and (words & known or all(uses[name] == 1 for name in names)) for words in files)


faults = [f'{table.name}.{name}: a screen shows it, and no rule of the local server pays it'
          for table in rows.values() for name, names in promises(table)
          if is_read(client, table.name, names) and not is_read(rules, table.name, names)]
print('\n'.join(faults))
sys.exit(bool(faults))
