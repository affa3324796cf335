#!/usr/bin/python3
"""Lets the bot play levels with moves to spare, and writes into plan.txt how many moves make each as hard as it should be.

    tools/levels/tune.py [--games N] [--check] [NUMBER...]

With --check it plays the levels as they are, changes nothing and lists what is too easy, too hard or dull.
"""
import argparse
import re
import subprocess

from boards import HERE
from compose import LEVELS, read_plans, write_levels, write_plans

BOT = HERE.parent.parent / 'build/release/switcher-bot'
SPARE_MOVES = 70
THREADS = 4
WIN_RATES = {'first': (85, 100), 'kind': (45, 70), 'normal': (45, 70), 'hard': (25, 45), 'hardest': (12, 25)}
TARGETS = {'first': 93, 'kind': 64, 'normal': 57, 'hard': 35, 'hardest': 18}
MOST_SHUFFLES = 10  # in a hundred games
GAIN_OF_AIMING = 15
FIRST_LEVEL_TO_AIM = 16
FEWEST_MOVES = 15
FIRST_LEVEL_TO_LAST = 13
MUST_CATCH = ['trap', 'mushroom', 'lamp']  # the pet, in the level that introduces them
FEWEST_CAUGHT = 20  # in a hundred games


def play(numbers, games, moves=0, pet='notice', folder=LEVELS):
    """By number: won, shuffled and caught in percent, and the moves of each game that was won."""
    files = [folder / f'{number}.json' for number in numbers]
    options = ['--untaught', '--games', games, '--threads', THREADS, '--pet', pet, '--each', *(['--moves', moves] if moves else [])]
    output = subprocess.run(['nice', '-n', '10', BOT, *map(str, options), *files], check=True, text=True,
                            stdout=subprocess.PIPE, stderr=subprocess.DEVNULL).stdout
    results = {}
    for number, won, shuffled, caught, each in re.findall(
            r'/(\d+)\.json: won ([\d.]+) %, shuffled ([\d.]+) %(?:, pet caught ([\d.]+) %)?([ \d]*)', output):
        results[int(number)] = float(won), float(shuffled), float(caught or 0), [int(n) for n in each.split() if n != '0']
    return results


def choose_moves(difficulty, wins, games):
    low, high = WIN_RATES[difficulty]

    def distance(moves):
        won = 100 * sum(n <= moves for n in wins) / games
        return abs(won - TARGETS[difficulty]) + 3 * max(0, low + 3 - won, won - high + 3)
    return min(range(5, SPARE_MOVES), key=distance)


def tune(plans, games):
    results = play([plan.number for plan in plans], games, SPARE_MOVES)
    for plan in plans:
        *_, wins = results[plan.number]
        plan.moves = choose_moves(plan.difficulty, wins, games)


def find_introductions():
    pets = [plan for plan in read_plans() if plan.theme]
    return {next(plan.number for plan in pets if word in plan.goals) for word in MUST_CATCH}


def check(plans, games):
    introductions = find_introductions()
    pets = [plan.number for plan in plans if plan.theme]
    results = play([plan.number for plan in plans], games)
    aimed, ignored = play(pets, games, pet='aim'), play(pets, games, pet='ignore')
    for plan in plans:
        won, shuffled, caught, _ = results[plan.number]
        low, high = WIN_RATES[plan.difficulty]
        faults = [f'won {won:.0f} %, not {low} to {high}'] * (not low <= won <= high)
        faults += [f'shuffled {shuffled:.0f} %'] * (shuffled >= MOST_SHUFFLES)
        faults += [f'lasts {plan.moves} moves'] * (plan.moves < FEWEST_MOVES and plan.number >= FIRST_LEVEL_TO_LAST)
        faults += [f'pet caught {caught:.0f} %'] * (caught < FEWEST_CAUGHT and plan.number in introductions)
        if plan.theme and plan.number >= FIRST_LEVEL_TO_AIM:
            gain = aimed[plan.number][0] - ignored[plan.number][0]
            faults += [f'aiming gains {gain:.0f} %'] * (gain < GAIN_OF_AIMING)
        if faults:
            print(f'{plan}\n    {"; ".join(faults)}')


def main():
    parser = argparse.ArgumentParser()
    parser.add_argument('--games', type=int, default=100)
    parser.add_argument('--check', action='store_true')
    parser.add_argument('numbers', type=int, nargs='*')
    arguments = parser.parse_args()
    plans = read_plans()
    chosen = [plan for plan in plans if not arguments.numbers or plan.number in arguments.numbers]
    if not arguments.check:
        chosen = [plan for plan in chosen if not plan.is_by_hand]
        tune(chosen, arguments.games)
        write_plans(chosen)
        write_levels(plans, {plan.number for plan in chosen})
    else:
        check(chosen, arguments.games)


if __name__ == '__main__':
    main()
