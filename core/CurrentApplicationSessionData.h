#pragma once

#include <cstdint>

namespace Vorsk::Core
{

// How the levels of this run ended.
class CurrentApplicationSessionData
{
public:
    void GameWon() { ++_gamesWon; }
    void GameLost() { ++_gamesLost; }
    std::int32_t GetGamesWon() const { return _gamesWon; }
    std::int32_t GetGamesLost() const { return _gamesLost; }

private:
    std::int32_t _gamesWon = 0;
    std::int32_t _gamesLost = 0;
};

} // namespace Vorsk::Core
