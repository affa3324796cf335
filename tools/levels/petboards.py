"""Pet boards from a few words. plan.txt explains them."""
import re

from boards import COLOURS, NO_COLOUR, entries

WIDTH, HEIGHT, PATH, TOP = 9, 4, 1, 3
HIGHEST_STACK = 3  # what stands on that is hidden
ON_PATH = {'crate': 0x1020001, 'basket': 0x1020002, 'bigcrate': 0x3020003, 'mushroom': 0x5020004, 'bigmushroom': 0x7020005,
           'totem': 0x5020006, 'wall': 0x7020007, 'lock': 0x5020008, 'larva': 0x7080001, 'mole': 0x5080002}
BELOW = {'trap': 0x140001, 'hole': 0x140002}
ABOVE = {'barrels': 0x4200001, 'shield': 0x18200002, 'snowballs': 0x4200003, 'crateclaw': 0x4280005, 'petclaw': 0x4280006,
         'lamp': 0x4280007, 'monkey': 0x4280008}
ROLLING = {'barrel': 0x4080003, 'snowball': 0x4080004}
CLAWS = ['crateclaws', 'petclaws']
CONFIGS = {'small': 5, 'tiny': 1, 'hidden': 1, 'dark': 5}


class PetBoard:
    def __init__(self, text):
        self.cells = {(x, y): {} for y in range(HEIGHT) for x in range(WIDTH)}
        self.settings = {}
        for entry in entries(text):
            column, words = entry.split(':')
            for word in words.split('+'):
                try:
                    self._add(int(column), word.strip())
                except (KeyError, TypeError, IndexError) as error:
                    raise ValueError(f'{word}: {error!r}') from error
        if any(len(cell.get('PathItems', [])) > HIGHEST_STACK for cell in self.cells.values()):
            raise ValueError('a stack is too high')

    def _add(self, column, text):
        size, colour, word, numbers = re.fullmatch(
            rf'(?:({"|".join(CONFIGS)}) )?(?:({"|".join(COLOURS)}) )?([a-z]+)(?: ([\d/]+))?', text).groups()
        numbers = [int(n) for n in numbers.split('/')] if numbers else []
        item = {'Color': COLOURS.index(colour) if colour else NO_COLOUR, 'Config': CONFIGS.get(size, 0)}

        def put(layer, kind, row=PATH, x=column):
            cell = self.cells[x, row]
            if layer == 'PathItems':
                cell.setdefault(layer, []).append({'Type': kind, **item})
            else:
                cell[layer] = {'Type': kind, **item}
        if word in CLAWS:
            self._add_claws(CLAWS.index(word), *numbers)
        elif word in BELOW:
            if size == 'hidden':
                item['Config'] = 2
            put('Below', BELOW[word])
        elif word in ('barrels', 'snowballs'):
            interval, first, most = numbers
            put('Above', ABOVE[word], TOP)
            self._set('Barrels', {'index': column, 'interval': interval, 'firstOffset': first, 'maxSpawn': most})
        elif word == 'shield':
            put('Above', ABOVE[word])
            self._set('Shield', {'index': column, 'amount': numbers[0]})
        elif word in ABOVE:
            put('Above', ABOVE[word])
        elif word in ROLLING:
            put('PathItems', ROLLING[word], TOP)
        elif word == 'wall':
            for row in range(PATH, HEIGHT):
                put('PathItems', ON_PATH[word], row)
        elif word in ('bigcrate', 'bigmushroom', 'larva'):
            for x in (column, column + 1):
                for _ in range(1 if word == 'larva' else 2):
                    put('PathItems', ON_PATH[word], PATH, x)
        else:
            put('PathItems', ON_PATH[word])

    def _set(self, name, column):
        self.settings.setdefault(name, {'colums': []})['colums'].append(column)

    def _add_claws(self, kind, every, most):
        spawner = self.settings.setdefault('FixedClawSpawner', {
            'loopingQueue': True, 'startSpawnOffset': 1, 'clawQueue': [], 'maxClawSpawnCount': 0,
            'columns': [{'index': x, 'allowSpawn': 2 <= x <= 6} for x in range(WIDTH)]})
        spawner['clawQueue'].append({'ClawType': kind, 'ClawConfig': 0 if kind else 1, 'TurnsToSpawn': every})
        spawner['maxClawSpawnCount'] += most

    def grid(self):
        return {'Width': WIDTH, 'Height': HEIGHT, 'Cells': list(self.cells.values())}
