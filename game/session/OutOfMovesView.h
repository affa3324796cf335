#pragma once

#include "economy/shop/OvrinProductView.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "game/hud/TargetContainerView.h"
#include "online/PlayerRecords.h"
#include "people/avatars/AvatarView.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/LevelData.h"
#include "switcher/items/Goals.h"
#include "ui/controls/ButtonView.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

#include <array>
#include <optional>
#include <string>
#include <vector>

namespace Vorsk::Shared
{
class AvatarFactory;
class LocalizationUtil;
class PetFactory;
class Popup;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

// What the player gets for his coins, and who looks at him meanwhile.
struct ContinueOffer
{
    int Moves = 0;
    int Bonus = 0; // more moves on top
    std::vector<Switcher::GridItemType> Items = {};
    int Cost = 0;
    int NextCost = 0;
    std::vector<Switcher::Goal> GoalsLeft = {}; // only of a level that was nearly won
    std::optional<Shared::Online::PlayerAvatar> Avatar = {};
    std::optional<Shared::Online::PlayerPet> Pet = {}; // takes the avatar's place
};

// What he gives up without them.
struct ThreatenedLoss
{
    std::string Text = {};
    int Streak = 0;
    bool IsRace = false;
    Shared::SpriteAsset EventItem = {};
    int EventItems = 0;
    bool IsLife = false;
};

// The end of the moves: game/session/OutOfMoves. It shows what OutOfMovesController tells it.
class OutOfMovesView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> Title;
    Engine::Ref<Engine::Image> targetTopbar;
    std::vector<Engine::Color> TitleOutlines; // by difficulty, and one for pets
    Engine::Ref<Engine::Object> Studs;        // of hard levels
    Engine::Ref<Engine::Object> Spikes;       // of very hard ones
    Engine::Ref<Engine::Object> avatarSpawnParent;
    Engine::Ref<Engine::Object> petIconSaveLure;

    // The first page.
    Engine::Ref<Engine::Object> Offer;
    Engine::Ref<Engine::Object> GoalsLeft;
    Engine::Ref<Engine::Rect> MovesRow;
    Engine::Ref<TargetContainerView> targetContainer;
    Engine::Ref<Engine::Text> moves;
    Engine::Ref<Engine::Text> movesAdd;
    Engine::Ref<Engine::ClipPlayer> movesAnim;
    std::vector<Engine::Ref<Engine::Image>> Boosters;
    Engine::Ref<Engine::Text> NextPrice;
    Engine::Ref<Shared::OvrinProductView> egpProduct; // moves for money
    Engine::Ref<Engine::Text> egpProductFullMoveText;
    Engine::Ref<Engine::Text> egpProductMoveText; // on the picture of the moves

    // The second one.
    Engine::Ref<Engine::Object> Loss;
    Engine::Ref<Engine::Text> showingText;
    Engine::Ref<Engine::Object> winStreak;
    std::vector<Engine::Ref<Engine::Object>> streakBars;
    Engine::Ref<Engine::Text> streakText;
    Engine::Ref<Engine::Object> raceActive;
    Engine::Ref<Engine::Object> eventItem;
    Engine::Ref<Engine::Image> EventPicture;
    Engine::Ref<Engine::Text> EventCount;
    Engine::Ref<Engine::Object> lifeItem;

    Engine::Ref<Engine::Text> coinAmountText;
    Engine::Ref<Shared::ButtonView> buyButton;
    Engine::Ref<Shared::ButtonView> closeButton;
    Engine::Ref<Shared::ButtonView> EndButton; // does the same

    Engine::Event<> OnBuyClicked;
    Engine::Event<> OnCloseClicked;

    // Looks as hard as the level is.
    void SetupDifficultySettings(Switcher::LevelDifficulty difficulty, bool configZandorMode,
                                 bool endOfContent);
    // Ends when all moves are counted.
    Engine::Task<> Show(ContinueOffer offer);
    void ShowLoss(const ThreatenedLoss& loss);
    void Hide();

    void Construct(Shared::AvatarFactory& avatarFactory, const Shared::PetFactory& petFactory,
                   const Shared::UISpriteLookup& sprites, const Shared::UISwapLookup& swaps,
                   const Shared::LocalizationUtil& texts)
    {
        _avatarFactory = &avatarFactory;
        _petFactory = &petFactory;
        _sprites = &sprites;
        _swaps = &swaps;
        _texts = &texts;
    }
    void OnCreate() override;

private:
    void ShowFigure(const ContinueOffer& offer);
    void ShowItems(const std::vector<Switcher::GridItemType>& items);

    Shared::AvatarFactory* _avatarFactory = nullptr;
    const Shared::PetFactory* _petFactory = nullptr;
    const Shared::UISpriteLookup* _sprites = nullptr;
    const Shared::UISwapLookup* _swaps = nullptr;
    const Shared::LocalizationUtil* _texts = nullptr;
    Engine::Ref<Shared::Popup> _popup;
    Engine::Ref<Shared::AvatarView> _avatarView;
    std::array<Engine::Connection, 3> _clicks;
};
BOOST_DESCRIBE_STRUCT(OutOfMovesView, (),
                      (Title, targetTopbar, TitleOutlines, Studs, Spikes, avatarSpawnParent, petIconSaveLure,
                       Offer, GoalsLeft, MovesRow, targetContainer, moves, movesAdd, movesAnim, Boosters,
                       NextPrice, egpProduct, egpProductFullMoveText, egpProductMoveText, Loss, showingText,
                       winStreak, streakBars, streakText, raceActive, eventItem, EventPicture, EventCount,
                       lifeItem, coinAmountText, buyButton, closeButton, EndButton))

} // namespace Vorsk::Game
