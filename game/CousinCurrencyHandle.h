#pragma once

#include "engine/base/Event.h"
#include "engine/base/Vector.h"
#include "engine/stage/Assets.h"
#include "engine/stage/SpriteRenderer.h"

#include <array>
#include <map>
#include <vector>

namespace Vorsk::Shared
{
struct WorldToGameContext;
}

namespace Vorsk::Switcher
{
class GridItem;
}

namespace Vorsk::Game
{

class GameScreenView;
class SwitcherGameController;
class SwitcherGridView;

// Counts the pieces in party dress that leave the board, and shows where they were how many it has been.
class CousinCurrencyHandle
{
public:
    CousinCurrencyHandle(const Shared::WorldToGameContext& context, SwitcherGameController& board,
                         SwitcherGridView& gridView, GameScreenView& hud, Engine::Assets& assets)
        : _context(context)
        , _board(board)
        , _gridView(gridView)
        , _hud(hud)
        , _assets(assets)
    {
    }

    // Of the level on the board, in place of any before.
    void FollowLevel();

    bool Disabled = false; // once the level is won
    void CollectPieces(const Switcher::GridItem& item);
    void SpawnAllCollectedPopups();
    int GetCollected() const { return _currentCollected; }

    static Engine::Vec3f FindMiddle(const std::vector<Engine::Vec3f>& positions);

private:
    const Shared::WorldToGameContext& _context;
    SwitcherGameController& _board;
    SwitcherGridView& _gridView;
    GameScreenView& _hud;
    Engine::Assets& _assets;

    int _currentCollected = 0;
    std::map<Engine::Asset<Engine::Sprite>, std::vector<Engine::Vec3f>> _queuedElements; // where they were
    std::array<Engine::Connection, 3> _connections;
};

} // namespace Vorsk::Game
