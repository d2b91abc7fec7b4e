#!/usr/bin/env python3
"""Checks that docs/topics.md names each folder of stores and screens, and none twice."""
import collections
import pathlib
import re
import sys

root = pathlib.Path(__file__).parent.parent
rows = [line.split('|') for line in (root / 'docs/topics.md').read_text().splitlines() if line.startswith('| ')]
named = collections.Counter(name for row in rows for name in re.findall(r'`(\w+)`', row[2]))
folders = {path.name for layer in ('data', 'features') for path in (root / 'src' / layer).iterdir() if path.is_dir()}

faults = [f'{name}: no topic of docs/topics.md has this folder' for name in sorted(folders - set(named))]
faults += [f'{name}: docs/topics.md names it {count} times' for name, count in sorted(named.items()) if count > 1]
print('\n'.join(faults))
sys.exit(bool(faults))
