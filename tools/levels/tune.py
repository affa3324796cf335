#!/usr/bin/python3
"""Lets the bot play levels with moves to spare, and writes into plan.txt how many moves make each as hard as it should be.

    tools/levels/tune.py [--games N] [--check] [NUMBER...]

With --check it plays the levels as they are, changes nothing and lists what is too easy, too hard or dull.
"""
import argparse
import re
import subprocess

from boards import HERE
from compose import LEVELS, PLAN, read_plans, write_levels

BOT = HERE.parent.parent / 'build/release/switcher-bot'
SPARE_MOVES = 70
THREADS = 5
WIN_RATES = {'first': (85, 100), 'kind': (45, 70), 'normal': (45, 70), 'hard': (25, 45), 'hardest': (12, 25)}
TARGETS = {'first': 93, 'kind': 64, 'normal': 57, 'hard': 35, 'hardest': 18}
MOST_SHUFFLES = 10  # in a hundred games
GAIN_OF_AIMING = 15
FIRST_LEVEL_TO_AIM = 16


def play(plans, games, moves=0, pet='notice'):
    """By number: won, shuffled and caught in percent, and the moves of each game that was won."""
    files = [LEVELS / f'{plan.number}.json' for plan in plans]
    options = ['--untaught', '--games', games, '--threads', THREADS, '--pet', pet, '--each', *(['--moves', moves] if moves else [])]
    output = subprocess.run(['nice', '-n', '19', BOT, *map(str, options), *files], check=True, text=True,
                            stdout=subprocess.PIPE, stderr=subprocess.DEVNULL).stdout
    results = {}
    for number, won, shuffled, caught, each in re.findall(
            r'/(\d+)\.json: won ([\d.]+) %, shuffled ([\d.]+) %(?:, pet caught ([\d.]+) %)?([ \d]*)', output):
        results[int(number)] = float(won), float(shuffled), float(caught or 0), [int(n) for n in each.split() if n != '0']
    return results


def tune(plans, games):
    for number, (_, _, _, wins) in play(plans, games, SPARE_MOVES).items():
        plan = next(plan for plan in plans if plan.number == number)
        low, high = WIN_RATES[plan.difficulty]

        def distance(moves):
            won = 100 * sum(n <= moves for n in wins) / games
            return abs(won - TARGETS[plan.difficulty]) + 3 * max(0, low + 3 - won, won - high + 3)
        plan.moves = min(range(5, SPARE_MOVES), key=distance)


def write_moves(plans):
    moves = {plan.number: plan.moves for plan in plans}

    def renew(line):
        number = line.partition('|')[0].strip()
        return f'{line.rpartition("|")[0]}| {moves[int(number)]}' if number.isdigit() and int(number) in moves else line
    PLAN.write_text('\n'.join(map(renew, PLAN.read_text().splitlines())) + '\n')


def check(plans, games):
    pets = [plan for plan in plans if plan.theme]
    results, aimed, ignored = play(plans, games), play(pets, games, pet='aim'), play(pets, games, pet='ignore')
    for plan in plans:
        won, shuffled, caught, _ = results[plan.number]
        low, high = WIN_RATES[plan.difficulty]
        faults = [f'won {won:.0f} %, not {low} to {high}'] * (not low <= won <= high)
        faults += [f'shuffled {shuffled:.0f} %'] * (shuffled >= MOST_SHUFFLES)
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
        write_moves(chosen)
        write_levels(plans, {plan.number for plan in chosen})
    else:
        check(chosen, arguments.games)


if __name__ == '__main__':
    main()
