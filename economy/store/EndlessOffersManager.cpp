#include "economy/store/EndlessOffersManager.h"

#include "core/DateTimeProvider.h"
#include "core/LostTime.h"
#include "core/Random.h"
#include "levels/ILevelProgressionManager.h"

#include <chrono>

namespace Vorsk::Shared
{

namespace
{

constexpr std::int32_t fixedLevelRequirement = 38;
constexpr std::chrono::days day{1};

} // namespace

EndlessOffersManager::EndlessOffersManager(IMutableStorage<EndlessOfferData>& storage,
                                           const ContentTables& tables,
                                           const OvrinProductCatalogue& catalogue,
                                           const ILevelProgressionManager& progression,
                                           const Core::IDateTimeProvider& dateTimeProvider,
                                           Core::RandomSource& random)
    : _storage(storage)
    , _configs(tables.endlessOffers.configs)
    , _catalogue(catalogue)
    , _progression(progression)
    , _dateTimeProvider(dateTimeProvider)
    , _random(random)
{
    LoadOrReset(_storage);
}

// None when an update of the game has brought fewer chains.
const EndlessOfferConfig* EndlessOffersManager::PickedConfig() const
{
    const auto index = static_cast<std::size_t>(_storage.Data().PickedConfig);
    return index < _configs.size() ? &_configs[index] : nullptr;
}

void EndlessOffersManager::Init()
{
    const Engine::DateTime now = _dateTimeProvider.UtcNow();
    EndlessOfferData& data = _storage.Data();
    // A clock that was set back must not hold the next chain up.
    if (data.EndTime > now + day && !Core::HasLostTime(_dateTimeProvider))
    {
        data.EndTime = now + day;
        _storage.Save();
    }
    if (NextChainTime() < now || (data.EndTime >= now && !PickedConfig()))
    {
        data = {.EndTime = now + day,
                .PickedConfig = Core::PickIndex(_random, static_cast<int>(_configs.size()))};
        _storage.Save();
    }
    _activeConfig = data.EndTime >= now ? PickedConfig() : nullptr;
}

Engine::DateTime EndlessOffersManager::NextChainTime() const
{
    return GetEndTime() + day;
}

bool EndlessOffersManager::CanShowIcon() const
{
    return _progression.CurrentLevel() >= fixedLevelRequirement && GetEndTime() >= _dateTimeProvider.UtcNow();
}

const OvrinProduct* EndlessOffersManager::FetchOffer(int indexOffset) const
{
    const int index = CurrentOfferIndex() + indexOffset;
    if (!_activeConfig || index < 0 || index >= static_cast<int>(_activeConfig->ladder.size()))
        return nullptr;
    return _catalogue.GetOvrinProduct(_activeConfig->ladder[static_cast<std::size_t>(index)]);
}

void EndlessOffersManager::OnDelivered(const OvrinProduct& product)
{
    const EndlessOfferConfig* config = PickedConfig();
    const auto index = static_cast<std::size_t>(CurrentOfferIndex());
    if (config && index < config->ladder.size() && config->ladder[index] == product.Id)
        BumpIndex();
}

void EndlessOffersManager::BumpIndex()
{
    ++_storage.Data().CurrentOfferIndex;
    _storage.Save();
}

void EndlessOffersManager::DidShowPopup()
{
    _storage.Data().IconFirstShow = true;
    _storage.Save();
}

} // namespace Vorsk::Shared
