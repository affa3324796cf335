#pragma once

#include "core/storage/Storage.h"
#include "economy/store/ContentTables.h"
#include "engine/base/DateTime.h"

#include <boost/describe/class.hpp>

#include <cstdint>

namespace Vorsk::Core
{
class IDateTimeProvider;
class RandomSource;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{

class ILevelProgressionManager;

struct EndlessOfferData
{
    Engine::DateTime EndTime = Engine::DateTime::FromUnixMilliseconds(0);
    std::int32_t PickedConfig = -1;
    std::int32_t CurrentOfferIndex = 0;
    bool IconFirstShow = false;
};
BOOST_DESCRIBE_STRUCT(EndlessOfferData, (), (EndTime, PickedConfig, CurrentOfferIndex, IconFirstShow))

// A chain of products for a day, of which only the next one is sold. At least a day passes before another one
// is drawn.
class EndlessOffersManager
{
public:
    EndlessOffersManager(IMutableStorage<EndlessOfferData>& storage, const ContentTables& tables,
                         const OvrinProductCatalogue& catalogue, const ILevelProgressionManager& progression,
                         const Core::IDateTimeProvider& dateTimeProvider, Core::RandomSource& random);

    // Takes up the chain of the day. Call it whenever the player comes home.
    void Init();

    Engine::DateTime GetEndTime() const { return _storage.Data().EndTime; }
    Engine::DateTime NextChainTime() const;
    bool CanShowIcon() const;
    // The product so many steps behind the one on sale. Null beyond the chain.
    const OvrinProduct* FetchOffer(int indexOffset) const;
    // Moves on when it was the product on sale, whenever it comes: a store may answer in a later run.
    void OnDelivered(const OvrinProduct& product);
    std::int32_t CurrentOfferIndex() const { return _storage.Data().CurrentOfferIndex; }

    // The chain has shown itself to the player.
    bool HasShowedPopup() const { return _storage.Data().IconFirstShow; }
    void DidShowPopup();

private:
    void BumpIndex();
    const EndlessOfferConfig* PickedConfig() const;

    IMutableStorage<EndlessOfferData>& _storage;
    const std::vector<EndlessOfferConfig>& _configs;
    const OvrinProductCatalogue& _catalogue;
    const ILevelProgressionManager& _progression;
    const Core::IDateTimeProvider& _dateTimeProvider;
    Core::RandomSource& _random;
    const EndlessOfferConfig* _activeConfig = nullptr;
};

} // namespace Vorsk::Shared
