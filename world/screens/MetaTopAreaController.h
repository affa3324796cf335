#pragma once

#include "economy/Consumables.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "online/PlayerRecords.h"

#include <array>
#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class CollectionManager;
class ICurrencyInventory;
class IPetYard;
class LifeManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class MetaTopAreaView;

// Keeps coins and lives above the pages up to date, and lets lives grow back.
class MetaTopAreaController final : public Engine::IStartable
{
public:
    MetaTopAreaController(MetaTopAreaView& view, Engine::Stage& stage, Shared::LifeManager& lives,
                          Shared::ICurrencyInventory& inventory, Shared::IPetYard& yard,
                          const Shared::CollectionManager& collection);

    void Start() override;

    Engine::Event<> OnAvatarClicked;

    void Show(bool animate);
    void Hide(bool animate);
    // Who has neither name nor face changes nothing.
    void Show(const Shared::Online::UserProfile& player);

    // What is won is in the wallet before its coins fly here, so they raise the number. It never says more
    // than the wallet.
    void UpdateCoinLabel(int coins);
    void AddCoins(int arrived) { UpdateCoinLabel(GetCoinLastSet() + arrived); }
    // Those among what he got elsewhere than at home.
    void AddCoinsOf(const std::vector<Shared::ConsumableAmount>& arrived);
    // Once the level that the player comes from is booked.
    void ShowBeforeHandOut();
    int GetCoinLastSet() const;

    // While the yard is full, lives have no end. It goes by itself.
    void ToggleGoldenHeart(bool show, bool animate, bool fromPopup);
    bool GoldenHeartActive() const { return _isHeartGolden; }

private:
    Engine::Task<> GrowLivesAsync();
    void ShowCoinsBeforeHandOut();
    Engine::Task<> ToggleGoldenHeartAsync(bool show, bool animate, bool fromPopup);
    void UpdateLifeState();
    void ConsumableChanged(Shared::Consumable consumable, int amount, int oldAmount);

    MetaTopAreaView& _view;
    Engine::Stage& _stage;
    Shared::LifeManager& _lives;
    Shared::ICurrencyInventory& _inventory;
    Shared::IPetYard& _yard;
    const Shared::CollectionManager& _collection;
    bool _isHeartGolden = false;
    int _ownedCoins = 0; // the label lags behind while some are on their way
    std::array<Engine::Connection, 4> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
