#!/usr/bin/env python3
"""Writes content/battlefields/<name>.level from the boards in tools/art/boards.

One scene unit is one unit of the board; x runs to the right and z up from the board's lower left corner.
"""
import csv
import json
import math
import pathlib
import sys

HERE = pathlib.Path(__file__).resolve().parent
ROAD_WIDTH = 92
AREA_RADIUS = 62    # the road with its verge: monsters stand side by side in it, and no post does
CELL = 4
END_POINT_MODEL = 10051
END_POINT_REACH = 200
END_POINT_SPRITE = 'buildings/lantern'
SIDE, TOP, BOTTOM = 52, 46, 92    # of the board's texture around the field, as board.py draws it
DASH_BLOCK, RIBBON_WIDTH = 36, 6  # a dash of the road with the gap behind it
CONTENT = HERE.parent.parent / 'content'
DECORATIONS = CONTENT / 'tables' / 'waves' / 'DecorationMarkTemplateVO.csv'
FIRST_DECORATION = 5001


def read_board(source):
    """The list of a board; one that is `like` another says only what differs."""
    source = pathlib.Path(source)
    board = json.loads(source.read_text(encoding='utf8'))
    if 'like' not in board:
        return board
    other = read_board(source.with_name(board['like'] + '.json'))
    return {key: value for key, value in other.items() if key not in ('levels', 'special')} | board


def smooth(points, steps=12):
    """The Catmull-Rom curve through the points."""
    padded = [points[0], *points, points[-1]]
    line = []
    for a, b, c, d in zip(padded, padded[1:], padded[2:], padded[3:]):
        for t in (step / steps for step in range(steps)):
            line.append(tuple(
                (2 * q + (r - p) * t + (2 * p - 5 * q + 4 * r - s) * t**2 + (3 * q - p - 3 * r + s) * t**3) / 2
                for p, q, r, s in zip(a, b, c, d)))
    return [*line, tuple(points[-1])]


def joined(road, main):
    """A side road ends on the main road, and its monsters walk on along that."""
    meeting = min(range(len(main)), key=lambda i: math.dist(main[i], road[-1]))
    return road + main[meeting + 1:]


def simplified(line, tolerance=5):
    (ax, ay), (bx, by) = line[0], line[-1]
    length = math.dist(line[0], line[-1])

    def off(i):
        x, y = line[i]
        return abs((bx - ax) * (y - ay) - (by - ay) * (x - ax)) / length if length else math.dist(line[i], line[0])

    far = max(range(len(line)), key=off)
    if off(far) <= tolerance:
        return [line[0], line[-1]]
    return simplified(line[:far + 1], tolerance)[:-1] + simplified(line[far:], tolerance)


def cells_near(points, radius):
    reach = radius // CELL
    disc = [(i, j) for i in range(-reach, reach) for j in range(-reach, reach) if math.hypot(i + .5, j + .5) <= reach]
    return {(round(x / CELL) + i, round(z / CELL) + j) for x, z in points for i, j in disc}


def water_cells(pond):
    """Of a closed curve through the points, as board.py draws it."""
    shore = smooth(pond * 3)[len(pond) * 12:len(pond) * 24]
    cells = set()
    for z in range(round(min(z for _, z in shore) / CELL), round(max(z for _, z in shore) / CELL)):
        level = (z + .5) * CELL
        edges = zip(shore, shore[1:] + shore[:1])
        crossings = sorted(ax + (bx - ax) * (level - az) / (bz - az)
                           for (ax, az), (bx, bz) in edges if (az <= level) != (bz <= level))
        for begin, end in zip(crossings[::2], crossings[1::2]):
            cells |= {(x, z) for x in range(round(begin / CELL), round(end / CELL))}
    return cells


def outlines(cells):
    """The edges of all patches and holes, that of the leftmost patch first."""
    edges = {}
    for x, z in cells:
        corners = [(x, z), (x + 1, z), (x + 1, z + 1), (x, z + 1)]
        for side, neighbour in enumerate([(x, z - 1), (x + 1, z), (x, z + 1), (x - 1, z)]):
            if neighbour not in cells:
                edges.setdefault(corners[side], []).append(corners[(side + 1) % 4])
    rings = []
    while edges:
        ring = [min(edges)]
        while len(ring) == 1 or ring[-1] != ring[0]:
            onwards = edges[ring[-1]]
            corner = onwards.pop()
            if not onwards:
                del edges[ring[-1]]
            ring.append(corner)
        rings.append(simplified([(x * CELL, z * CELL) for x, z in ring])[:-1])
    return rings


def with_hole(ring, hole):
    """One outline for both: a seam leads over the road to the edge of what it runs round, and back."""
    pairs = ((i, j) for i in range(len(ring)) for j in range(len(hole)))
    i, j = min(pairs, key=lambda pair: math.dist(ring[pair[0]], hole[pair[1]]))
    return ring[:i + 1] + hole[j:] + hole[:j + 1] + ring[i:]


def areas(line, ponds, size):
    """The road, the field, and the water that no road crosses."""
    width, height = size
    road = cells_near(line, AREA_RADIUS)
    dry = cells_near(line, AREA_RADIUS + 2 * CELL)
    outline, *holes = outlines(road)
    for hole in holes:
        outline = with_hole(outline, hole)
    waters = [water for pond in ponds for water in outlines(water_cells(pond) - dry)]
    return [{'type': 'road', 'corners': outline},
            {'type': 'moveable', 'corners': [(0, 0), (width, 0), (width, height), (0, height)]},
            *({'type': 'inaccessible', 'corners': water} for water in waters)]


def decoration_id(name):
    """The number of a picture in the table of decorations, which gains a row for a new one."""
    if name == END_POINT_SPRITE:
        return END_POINT_MODEL  # has a row among the models
    with DECORATIONS.open(encoding='utf8', newline='') as file:
        ids = {row['assetBundleName']: int(row['instanceID']) for row in csv.DictReader(file)}
    if name in ids:
        return ids[name]
    new = max(ids.values(), default=FIRST_DECORATION - 1) + 1
    with DECORATIONS.open('a', encoding='utf8') as file:
        file.write(f'{new},{name}\n')
    return new


def decoration(name, at, width):
    mark = {'id': decoration_id(name), 'at': at, 'width': width}
    art = json.loads((CONTENT / 'art.json').read_text())['textures'][name]
    for part in art.get('hang', []):
        if part['texture'].endswith('_sails'):
            (x, y), (px, py) = part['at'], art['pivot']
            mark |= {'turning': part['texture'], 'axle': [round((x - px) / 2), round((py - y) / 2)]}
    return mark


def battlefield(board):
    height = board['size'][1]
    roads = [[(x, height - y) for x, y in road] for road in board['roads']]
    paths = [roads[0], *(joined(road, roads[0]) for road in roads[1:])]
    line = [point for path in paths for point in smooth(path)]
    end = next((x, height - y) for name, x, y, _ in board['stand'] if name == END_POINT_SPRITE)
    for path in paths:
        near = [math.dist(point, end) < END_POINT_REACH + ROAD_WIDTH / 2 for point in smooth(path)]
        if not all(near[near.index(True):]):
            sys.exit(f'a road passes the lantern at {end} before it ends there, and would end there')
    guardable = [point for point in line if math.dist(point, end) > END_POINT_REACH + AREA_RADIUS]
    posts = [(x, height - y) for x, y in board['posts']]
    ponds = [[(x, height - y) for x, y in pond] for pond in board.get('ponds', [])]
    advised = board.get('advised', {})

    def post(id, at):
        guard = min(guardable, key=lambda point: math.dist(point, at))
        advice = {'recommend': advised[str(id)]} if str(id) in advised else {}
        return {'id': id, 'at': at, 'guard': [round(value) for value in guard], **advice}

    return {
        'paths': [{'id': i, 'width': ROAD_WIDTH, 'points': path} for i, path in enumerate(paths, 1)],
        'posts': [post(id, at) for id, at in enumerate(posts, 1)],
        'endPoints': [{'id': END_POINT_MODEL, 'at': end}],
        'areas': areas(line, ponds, board['size']),
    }


def stage(board):
    """The marks of a replayed fight: positive ids at the left, the same ids negative at the right."""
    width, height = board['size']
    marks = [(sign * int(id), (x if sign > 0 else width - x, height - y))
             for sign in (1, -1) for id, (x, y) in board['sides'].items()]
    return {'posts': [{'id': id, 'at': at, 'guard': at} for id, at in marks]}


def special(board, marks):
    """What only some waves of a board have: places for chests, objects to tap, portals, somebody who walks home."""
    height = board['size'][1]
    field = battlefield(board)
    if 'chests' in marks:
        field['boxes'] = [(x, height - y) for x, y in marks['chests']]
    if 'objects' in marks:
        field['interactives'] = [{'id': id, 'at': (x, height - y)} for id, x, y in marks['objects']]
    for road, start, end, seconds, kind in marks.get('portals', []):
        field['paths'][road - 1]['portal'] = {'start': start, 'end': end, 'time': seconds, 'type': kind}
    if 'escort' in marks:
        npc, start = marks['escort']
        way = field['paths'][0]['points'][start:]
        field['paths'].append({'id': len(field['paths']) + 1, 'width': ROAD_WIDTH, 'points': way})
        field['triggers'] = [(x, height - y) for x, y in marks.get('triggers', [])]
        field['npc'] = {'id': npc, 'at': way[0], 'path': len(field['paths'])}
        del field['endPoints']  # only the escort counts
    return field


def ribbons(board):
    """What the game lays along each road."""
    return [{'path': id, 'width': RIBBON_WIDTH, 'block': DASH_BLOCK, 'texture': f'roads/dashes_{board["theme"]}'}
            for id in range(1, len(board['roads']) + 1)]


def level(board_name, board, marks):
    width, height = board['size']
    return {
        'screen': [0, 0, width, height],
        **(stage(board) if 'sides' in board else special(board, marks)),
        'background': {'sprite': f'boards/{board_name}/board',
                       'area': [-SIDE, -BOTTOM, width + 2 * SIDE, height + TOP + BOTTOM]},
        **({'roadMaps': ribbons(board)} if 'ribbon' in board else {}),
        'decorations': [decoration(name, (x, height - y), size) for name, x, y, size in board['stand']
                        if name != END_POINT_SPRITE or 'escort' in marks],
    }


def text(data):
    """JSON with a line for each path, post and area."""
    def entries(value):
        if isinstance(value, dict) or not isinstance(value[0], dict):
            return json.dumps(value)
        return '[\n' + ',\n'.join(f'    {json.dumps(entry)}' for entry in value) + '\n  ]'

    return '{\n' + ',\n'.join(f'  "{key}": {entries(value)}' for key, value in data.items()) + '\n}\n'


if __name__ == '__main__':
    folder = CONTENT / 'battlefields'
    folder.mkdir(exist_ok=True)
    for source in sorted((HERE / 'boards').glob('*.json')):
        board = read_board(source)
        for name in board.get('levels', [source.stem]):
            (folder / f'{name}.level').write_text(text(level(source.stem, board, {})))
        for name, marks in board.get('special', {}).items():
            (folder / f'{name}.level').write_text(text(level(source.stem, board, marks)))
