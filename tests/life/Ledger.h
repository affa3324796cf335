#pragma once

#include "analytics/events/IEventProducer.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "life/Belongings.h"
#include "life/MissingLives.h"
#include "tests/backend/GameState.h"

#include <array>
#include <cstdint>
#include <string>

namespace Engine
{
class Scope;
}

namespace Vorsk::Tests
{

// What a whole game gets and spends, as it reports it itself. All of it stands in the game's preferences, so
// a kill takes it back with what it is about.
class Ledger final : public Dorvik::Client::IEventProducer,
                     public Engine::IStartable,
                     public Engine::ITickable
{
public:
    explicit Ledger(Engine::Scope& game);

    // By "item: reason". What was done before the first sign-in stands under nobody, 0.
    Amounts Booked(PlayerId player) const;
    Amounts BookedForAll() const;
    std::string CompareLives();

private:
    using Notes = Engine::OrderedMap<std::string, Engine::OrderedMap<std::string, std::int64_t>>;

    void Start() override;
    void Tick() override;
    void Submit(std::int64_t id, std::int32_t priority, std::string group,
                Dorvik::Client::Fields fields) override;
    void Note(const std::string& item, std::int64_t amount);
    void HearOfLives(const std::string& reason, std::int64_t amount);

    Engine::Scope& _game;
    Engine::IPreferences& _preferences;
    MissingLives _missingLives;
    Notes _notes;
    int _livesFromFriends = 0;
    std::array<Engine::Connection, 4> _connections;
};

} // namespace Vorsk::Tests
