#include "life/Ledger.h"

#include "economy/store/OvrinIAPManager.h"
#include "engine/base/Container.h"
#include "engine/base/Json.h"
#include "engine/base/ParseNumber.h"
#include "people/ExtraLifeManager.h"
#include "people/SaveLureManager.h"

namespace Vorsk::Tests
{

using namespace Shared;

namespace
{

constexpr auto notesKey = "Life Notes";
constexpr auto ownerKey = "Vorsk.Shared.Online.ConsumablesInventory-user"; // of the wallet
// As the analytics number them.
constexpr std::int64_t itemTransaction = 48;
constexpr std::int64_t livesChanged = 11;

} // namespace

Ledger::Ledger(Engine::Scope& game)
    : _game(game)
    , _preferences(game.Get<Engine::IPreferences>())
    , _missingLives(_preferences, game.Get<Engine::IClock>())
    , _notes(Engine::FromJson<Notes>(_preferences.GetString(notesKey)))
{
}

void Ledger::Start()
{
    auto& pets = _game.Get<SaveLureManager>();
    const auto note = [this](const char* item) { return [this, item](const auto&) { Note(item, 1); }; };
    _connections = {pets.OnPlayerSavedPet.Connect(note("Pet: saved")),
                    pets.OnPlayerLuredPet.Connect(note("Pet: lured")),
                    _game.Get<OvrinIAPManager>().OnSuccess.Connect(
                        [this](const OvrinProduct& product)
                        { Note("Sold: " + std::string(Engine::EnumName(product.Id)), 1); }),
                    // Nobody reports a life that is taken from a friend's card.
                    _game.Get<LifeManager>().OnLifeChanged.Connect(
                        [this]
                        {
                            const int before = _livesFromFriends;
                            Tick();
                            if (_livesFromFriends < before)
                                _missingLives.Return(before - _livesFromFriends);
                        })};
    Tick();
}

void Ledger::Tick()
{
    _livesFromFriends = _game.Get<IExtraLifeManager>().SumExtraLives();
}

void Ledger::Submit(std::int64_t id, std::int32_t, std::string, Dorvik::Client::Fields fields)
{
    const auto text = [&](const char* field)
    { return Dorvik::Client::TextOf(fields.at(field)).value_or(""); };
    if (id == livesChanged)
        HearOfLives(text("reason"), Engine::ParseNumber<std::int64_t>(text("amount")).value());
    if (id != itemTransaction)
        return;
    const WalletChange change = ReadWalletChange(fields);
    Note(change.Item + ": " + change.Reason, change.Size);
}

void Ledger::HearOfLives(const std::string& reason, std::int64_t amount)
{
    const bool isFree = reason == "level_start" && _game.Get<LifeManager>().InfiniteLives;
    const bool isNoted = reason == "refilled" || reason == "free_lives"; // by time, and by friends
    if (!isFree && !isNoted)
        _missingLives.Return(static_cast<int>(amount));
}

void Ledger::Note(const std::string& item, std::int64_t amount)
{
    _notes[_preferences.GetString(ownerKey, "0")][item] += amount;
    _preferences.SetString(notesKey, Engine::ToJson(_notes));
}

Amounts Ledger::Booked(PlayerId player) const
{
    const auto notes = _notes.find(std::to_string(player));
    if (notes == _notes.end())
        return {};
    return {notes->second.begin(), notes->second.end()};
}

Amounts Ledger::BookedForAll() const
{
    Amounts sums;
    for (const auto& [player, notes] : _notes)
        for (const auto& [name, amount] : notes)
            sums[name] += amount;
    return sums;
}

std::string Ledger::CompareLives()
{
    return _missingLives.Compare(_game.Get<LifeManager>());
}

} // namespace Vorsk::Tests
