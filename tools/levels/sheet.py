#!/usr/bin/python3
"""Draws many levels on one sheet, to see what they have in common.

    tools/levels/sheet.py FIRST LAST OUT.svg
"""
import html
import json
import re
import sys

from boards import ITEMS
from compose import LEVELS, read_plans

COLUMNS, CELL, WIDTH, HEIGHT = 12, 13, 134, 196
PIECES = ['#e8365d', '#2f8df0', '#46b93c', '#f4b61c']
LOOKS = {
    'crate': '#b5793a', 'stone': '#8d949c', 'bottle': '#ffffff', 'soda': '#7a4a1d', 'grass': '#58b947', 'chain': '#11141a',
    'cloud': '#eef4fb', 'penguin': '#9fb4d8', 'walnut': '#6b4426', 'butterfly': '#e58fe0', 'curtain': '#aa0044',
    'ice': '#8fe0ff', 'firework': '#e8483c', 'musicbox': '#6a3fb0', 'petbox': '#d9a441', 'ladybird': '#e0202a',
    'churn': '#f3e9c0', 'bush': '#1f7a34', 'snake': '#9a5be0'}
LOOK_BY_TYPE = {kind: LOOKS[word] for word, (kind, *_) in ITEMS.items()}
POWER_UP = '#ffffff'


def draw_cell(cell, x, y):
    yield f'<rect x="{x}" y="{y}" width="{CELL - 1}" height="{CELL - 1}" fill="#2b3d7c"/>'
    for layer, inset, round_ in (('Base', 0, 1), ('Item', 1.5, 1), ('Overlay', 3, 5)):
        if layer not in cell:
            continue
        item, size = cell[layer], CELL - 1 - 2 * inset
        look = PIECES[item['Color']] if item['Color'] < 4 else LOOK_BY_TYPE.get(item['Type'], POWER_UP)
        yield f'<rect x="{x + inset}" y="{y + inset}" width="{size}" height="{size}" rx="{round_}" fill="{look}"/>'
        if item['Config'] in (2, 3):
            yield f'<text x="{x + 3.5}" y="{y + 10}" font-size="9">{item["Config"]}</text>'


def draw_level(plan, left, top):
    grid = json.loads((LEVELS / f'{plan.number}.json').read_text())['Grid']
    title = f'{plan.number} {plan.difficulty} {plan.theme} · {plan.moves}'
    yield f'<text x="{left}" y="{top - 5}" font-size="11" font-weight="bold">{title}</text>'
    for i, cell in enumerate(grid['Cells']):
        if cell['Type'] == 0:
            yield from draw_cell(cell, left + i % grid['Width'] * CELL, top + (grid['Height'] - 1 - i // grid['Width']) * CELL)
    for i, line in enumerate(re.findall(r'.{1,27}(?:\s|$)', plan.goals)[:3]):
        yield f'<text x="{left}" y="{top + (grid["Height"] + 1) * CELL + 11 * i}" font-size="9">{html.escape(line)}</text>'


def main():
    first, last, file = int(sys.argv[1]), int(sys.argv[2]), sys.argv[3]
    plans = [plan for plan in read_plans() if first <= plan.number <= last]
    rows = -(-len(plans) // COLUMNS)
    parts = [f'<svg xmlns="http://www.w3.org/2000/svg" width="{COLUMNS * WIDTH}" height="{rows * HEIGHT}" '
             'font-family="sans-serif"><rect width="100%" height="100%" fill="#d5e6f5"/>']
    for i, plan in enumerate(plans):
        parts += draw_level(plan, i % COLUMNS * WIDTH + 8, i // COLUMNS * HEIGHT + 18)
    with open(file, 'w', encoding='utf-8') as out:
        out.write('\n'.join(parts) + '</svg>\n')


if __name__ == '__main__':
    main()
