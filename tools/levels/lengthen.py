#!/usr/bin/python3
"""Makes levels last that are over too soon, and writes them into plan.txt and their files. Then tune.py.

    tools/levels/lengthen.py [NUMBER...]

Without numbers it takes all levels that are too short. On the board of a pet level something stands in the way, which makes
aiming pay, too; other levels ask for more.
"""
import json
import pathlib
import random
import re
import sys
import tempfile
from dataclasses import replace

from boards import COLOURS, read_shapes
from compose import compose, read_plans, write_levels, write_plans
from tune import FEWEST_MOVES, FIRST_LEVEL_TO_LAST, SPARE_MOVES, choose_moves, play

MOST_MOVES = 25
MOST_GOALS = 4  # that the player sees
GAIN_OF_AIMING = 22  # more than tune.py asks for: few games say it less surely
MOST_SHUFFLES = 6
GAMES, TRIES, FINALISTS = 100, 30, 6

# What may stand in the way, and the level after which the player knows it.
KNOWN = {'crate2': 11, 'crate3': 13, 'bottle2': 21, 'butterfly': 30, 'chain': 38, 'chain2': 43, 'soda': 50,
         'colourcrate2': 75, 'stone': 90, 'cloud': 102, 'walnut': 150, 'ladybird2': 206, 'ice': 265, 'ice2': 266}
BY_THEME = {
    'crypt': ['crate2', 'crate3', 'chain', 'chain2', 'stone', 'cloud'],
    'fire': ['crate3', 'stone', 'cloud', 'chain2'],
    'ice': ['ice', 'ice2', 'cloud', 'crate3'],
    'factory': ['crate2', 'crate3', 'colourcrate2', 'chain', 'soda'],
    'tunnel': ['crate3', 'stone', 'walnut', 'chain2'],
    'neighbour': ['crate2', 'bottle2', 'butterfly', 'soda', 'ladybird2', 'crate3'],
    'park': ['walnut', 'butterfly', 'ladybird2', 'crate3']}
PLACES = ['low4&checker', 'low5&cols1', 'low4&cols2', 'low3&sides3', 'corners2', 'low6&dots', 'low3&centre3', 'mid3&checker',
          'mid5&sides2', 'hill4', 'steps4+stairs4', 'ring2', 'hill5~hill3', 'c3r1-5+c7r1-5', 'c1-4r2+c6-9r2+c1-4r4+c6-9r4',
          'c2-4r2-4+c6-8r2-4']
PLACES_APART, WORDS_APART = 6, 2  # pet levels before one comes again


def can_be_built(plan, shapes):
    try:
        compose(plan, shapes, '')
    except ValueError:
        return False
    return True


def measure(variants, pet='notice'):
    """For each the moves that it should have, the shuffles in percent, and how much is won with its own moves."""
    shapes = read_shapes()
    with tempfile.TemporaryDirectory() as name:
        folder = pathlib.Path(name)
        for i, plan in enumerate(variants):
            (folder / f'{i}.json').write_text(json.dumps(compose(plan, shapes, '')))
        results = play(range(len(variants)), GAMES, SPARE_MOVES, pet, folder)
    for i, plan in enumerate(variants):
        _, shuffled, _, wins = results[i]
        yield choose_moves(plan.difficulty, wins, GAMES), shuffled, 100 * sum(n <= plan.moves for n in wins) / GAMES


def with_own_moves(variants):
    """Those that last as long as they should and hardly need shuffles."""
    return [replace(plan, moves=moves) for plan, (moves, shuffled, _) in zip(variants, measure(variants))
            if FEWEST_MOVES <= moves <= MOST_MOVES and shuffled <= MOST_SHUFFLES]


def make_taller(goals):
    """One crate more, on the strongest column."""
    columns = goals.split('; ')
    tallest = max(columns, key=lambda column: (column.count('crate') - column.count('claws'), 'small' not in column))
    return goals.replace(tallest, tallest.replace('small ', '') if 'small crate' in tallest else f'{tallest}+crate')


def find_pet_level(plan, places, words):
    shapes = read_shapes()
    known = [word for word in BY_THEME[plan.theme] if KNOWN[word] < plan.number]
    obstacles = [f'{word}@{place}' for word in known if word not in words or len(known) == 1
                 for place in PLACES if place not in places]
    goals = plan.goals
    while True:
        variants = [replace(plan, obstacles=text, goals=goals) for text in obstacles]
        variants = [variant for variant in variants if can_be_built(variant, shapes)]
        if not variants:
            return None
        random.Random(plan.number).shuffle(variants)
        best = 16 + plan.number // 4 % 5  # neighbours differ
        found = sorted(with_own_moves(variants[:TRIES]), key=lambda variant: abs(variant.moves - best))[:FINALISTS]
        if found:
            for variant, (*_, aimed), (*_, ignored) in zip(found, measure(found, 'aim'), measure(found, 'ignore')):
                if aimed - ignored >= GAIN_OF_AIMING:
                    return variant
        goals = make_taller(goals)


def ask_more(plan, factor):
    def raise_number(match):
        amount = round(int(match[2]) * factor)
        return f'{match[1]}{amount if amount < 20 else 5 * round(amount / 5)}'
    goals, raised = re.subn(rf'((?:{"|".join(COLOURS)}|musicbox) )(\d+)', raise_number, plan.goals)
    obstacles, more = re.subn(r'(rain[a-z]+\d?x)(\d+)', raise_number, plan.obstacles)
    if not raised + more and goals.count(';') < MOST_GOALS - 1:
        goals += f'; {COLOURS[plan.number % len(COLOURS)]} {5 * round(8 * factor)}'
    return replace(plan, goals=goals, obstacles=obstacles)


def find_longer_level(plan):
    return next(iter(with_own_moves([ask_more(plan, 1 + step / 8) for step in range(1, 13)])), None)


def is_too_short(plan):
    return plan.number >= FIRST_LEVEL_TO_LAST and plan.moves < FEWEST_MOVES and not plan.is_by_hand


def main():
    plans = read_plans()
    numbers = set(map(int, sys.argv[1:])) or {plan.number for plan in plans if is_too_short(plan)}
    recent = []
    for i, plan in enumerate(plans):
        words, places = {word for word, _, _ in recent[-WORDS_APART:]}, {place for *_, place in recent[-PLACES_APART:]}
        if plan.number in numbers:
            longer = find_pet_level(plan, places, words) if plan.theme else find_longer_level(plan)
            print(longer or f'{plan.number} stays as it is', flush=True)
            plans[i] = longer or plan
        if plan.theme:
            recent.append(plans[i].obstacles.partition('@'))
    write_plans(plans)
    write_levels(plans, numbers)


if __name__ == '__main__':
    main()
