#pragma once

#include "FirstMorning.h"
#include "analytics/outside/LoggedSdks.h"
#include "app/Root.h"
#include "core/LastKnownPlaySessionHandler.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "economy/shop/EndlessOffersView.h"
#include "economy/shop/ShopOfferPopupView.h"
#include "engine/base/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/Device.h"
#include "engine/base/Event.h"
#include "engine/base/Files.h"
#include "engine/base/GameServices.h"
#include "engine/base/Notifications.h"
#include "engine/base/ScriptedStore.h"
#include "engine/base/Sharing.h"
#include "engine/base/SupportDesk.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/base/Worker.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Content.h"
#include "engine/stage/interface/Costly.h"
#include "engine/stage/interface/EventSystem.h"
#include "events/ladder/EventTutorialView.h"
#include "events/ladder/RewardPanelView.h"
#include "game/SwitcherGameController.h"
#include "game/session/LevelScene.h"
#include "game/session/OutOfMovesView.h"
#include "game/session/WinScreenView.h"
#include "game/views/SwitcherGridView.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/start/PlayPopupView.h"
#include "online/ScriptedPlatform.h"
#include "people/IUserProfileManager.h"
#include "people/pets/PetAnimator.h"
#include "people/pets/creator/PetCreatorView.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "ui/popups/Popup.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/QueuedEventPopups.h"
#include "world/WorldScene.h"
#include "world/screens/MetaEventContainerView.h"
#include "world/screens/MetaTopAreaView.h"
#include "world/screens/WorldUIController.h"
#include "world/yard/HomeView.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <functional>
#include <future>
#include <memory>
#include <string>
#include <thread>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

// What a player finds at home.
struct HomeParts
{
    explicit HomeParts(World::WorldScene& scene)
        : Services(scene.Services())
    {
    }

    Engine::Scope& Services;
    Engine::Object& Scene = Services.Get<Engine::Object>();
    PlayButtonView& Play = Services.Get<PlayButtonView>();
    LifeBarView& Lives = *Services.Get<World::MetaTopAreaView>().Lives;
    CoinCounterView& Coins = *Services.Get<World::MetaTopAreaView>().Coins;
    OfferEventIconView& StoreOfferIcon = Icon(FeatureId::ConversionOffer);
    OfferEventIconView& EndlessOffersIcon = Icon(FeatureId::EndlessSnakeOffer);
    EndlessOffersView& EndlessOffers = Services.Get<EndlessOffersView>();

    ShopOfferPopupView& StoreOffer() const { return Scene.GetInTree<ShopOfferPopupView>(); }

    // The player's own, once there is one.
    PetAnimator* Pet() const
    {
        const Engine::Object* pet = Services.Get<World::HomeView>().GetPlayerPetView();
        return pet ? pet->FindInTree<PetAnimator>() : nullptr;
    }

private:
    OfferEventIconView& Icon(FeatureId offer) const
    {
        return *Services.Get<World::WorldUIController>().QueryShopIconView(offer);
    }
};

// The whole game on a device of its own, whose frames pass only when a test says so.
class PlayedGame : Engine::IApplication
{
public:
    explicit PlayedGame(std::filesystem::path content = Engine::ContentFolder())
        : PlayedGame(RootSettings{.Content = std::move(content), .Seed = 11})
    {
    }
    // In a folder of its own, unless another one is named.
    explicit PlayedGame(RootSettings settings, const std::filesystem::path& data = {})
        : _settings(std::move(settings))
        , _data(data.empty() ? Folder / "data" : data)
    {
        setenv("SDL_AUDIODRIVER", "dummy", 0);
        // A process has one pair of loudspeakers, and who looks for some takes them from the others.
        if (_games++ > 0)
            _settings.Sound = Engine::SoundTarget::Recording;
        Restart();
    }
    ~PlayedGame() override { --_games; }

    // The game is closed, and started again.
    void Restart()
    {
        Engine::SetUserDataFolder(_data);
        Root.reset();
        Root = std::make_unique<Shared::Root>(Platform{*this,
                                                       _device,
                                                       Clock,
                                                       Notifications,
                                                       Store,
                                                       _gameServices,
                                                       _attribution,
                                                       _appAnalytics,
                                                       _crashReporting,
                                                       ShareSheet,
                                                       SupportDesk,
                                                       {.Google = &SignIn, .Facebook = &SignIn},
                                                       Motor,
                                                       Secrets},
                                              _settings);
        FitScreen(ScreenSize);
        Built.Raise();
        Root->Start();
    }

    // The phone is unfolded, or another one.
    void FitScreen(Engine::Vec2f size)
    {
        Engine::Screen& screen = Root->Stage().Screen;
        ScreenSize = screen.Size = screen.SafeMax = size;
        screen.Resized.Raise();
    }

    // The game is killed, and started again with what it has written.
    void Kill()
    {
        KeepWritten(Folder / "written");
        StartFrom(Folder / "written");
        std::filesystem::remove_all(Folder / "written");
    }
    // All that it began to write, though it may not know that yet.
    void KeepWritten(const std::filesystem::path& written)
    {
        std::packaged_task<void()> copy(
            [&]
            {
                std::filesystem::create_directories(_data); // it may have written nothing
                std::filesystem::copy(_data, written, std::filesystem::copy_options::recursive);
            });
        const Engine::Task<> copied = Get<Engine::Worker>().RunAsync([&] { copy(); });
        copy.get_future().get();
    }
    // As if it had been killed just then.
    void StartFrom(const std::filesystem::path& written)
    {
        Root.reset();
        std::filesystem::remove_all(_data);
        std::filesystem::copy(written, _data, std::filesystem::copy_options::recursive);
        Restart();
    }

    void Step(int frames = 1)
    {
        Engine::SetUserDataFolder(_data); // a friend may be playing too
        for (; frames > 0; --frames)
        {
            if (!_settings.Online.BackendHost.empty())
                std::this_thread::sleep_for(FramePause);
            Get<Engine::Worker>().Finish(); // a test doesn't run ahead of the disk
            const std::chrono::nanoseconds second = std::chrono::seconds(1);
            const std::chrono::nanoseconds time = FrameTime ? FrameTime() : second / FramesPerSecond;
            Root->Stage().Step(std::min(time, second / 3)); // as the window does
            _storeClock.Step(time);
            Clock.Advance(time);
            Stepped.Raise();
        }
    }
    bool StepUntil(const std::function<bool()>& condition, int frames = 60 * 60)
    {
        for (; frames > 0 && !condition(); --frames)
            Step();
        return condition();
    }
    bool StepUntilIn(const std::string& scene)
    {
        return StepUntil([&] { return Root->Scenes().Name() == scene; });
    }

    void Touch(Engine::Vec2f from, Engine::Vec2f to, int frames = 1)
    {
        Root->Stage().Input.Press(0, from);
        Step(frames);
        Root->Stage().Input.Move(0, to);
        Step();
        Root->Stage().Input.Lift(0, to);
        Step();
    }
    Engine::Vec2f PixelOf(const Engine::Component& target) const
    {
        const Engine::Vec3f place = target.Owner().WorldPosition();
        return Engine::Canvas::ToScreen(Root->Stage().Screen, {place.x, place.y});
    }
    // Whoever means it has looked at what it costs, and at what a purchase has uncovered.
    void Tap(const Engine::Component& target, int frames = 1)
    {
        if (target.Owner().Find<Engine::Costly>())
            Step(FramesPerSecond + 5);
        WaitAfterPurchase();
        Touch(PixelOf(target), PixelOf(target), frames);
    }
    void WaitAfterPurchase()
    {
        const auto isInTheWay = [](const Popup* popup) { return popup->StaysInTheWay && !popup->IsShown(); };
        StepUntil(
            [&] {
                return std::ranges::none_of(Root->Stage().Root().AllInTree<Popup>(Engine::Inactive::Skip),
                                            isInTheWay);
            },
            FramesPerSecond);
    }
    void TapInHaste(const Engine::Component& target) { Touch(PixelOf(target), PixelOf(target)); }

    // Those that a finger can press now.
    std::vector<const ButtonView*> Buttons() const
    {
        std::vector<const ButtonView*> reachable;
        const auto& touches = *Root->Stage().Root().FindInTree<Engine::EventSystem>();
        for (const ButtonView* button : Root->Stage().Root().AllInTree<ButtonView>(Engine::Inactive::Skip))
        {
            const Engine::Object* hit = touches.HitAt(PixelOf(*button));
            if (hit && (hit == &button->Owner() || hit->IsBelow(button->Owner())) &&
                button->SelfButton().IsLive() && button->SelfButton().IsInteractable)
                reachable.push_back(button);
        }
        return reachable;
    }

    // As a new player, who has to agree first.
    bool Agree()
    {
        if (!StepUntil([this] { return Consent() != nullptr; }))
            return false;
        Step(60); // until it has come in
        Tap(*Consent()->_acceptButton);
        return StepUntil([this] { return Consent() == nullptr; });
    }

    // The game goes home by itself when the server has answered, which may cross a test's own way there.
    bool StepUntilBegun()
    {
        return StepUntil([this] { return Root->Scenes().Name() != "Start"; });
    }

    // As one who finds a house without a pet.
    bool MakePet() { return SaveNewPet() && StepUntilHome(); }
    bool SaveNewPet()
    {
        const auto creator = [this]
        { return Root->Stage().Root().FindInTree<PetCreatorView>(Engine::Inactive::Skip); };
        if (!StepUntil([&] { return creator() != nullptr; }))
            return false;
        Step(60); // until the pets have come in
        Tap(*creator()->_catButton);
        Step(60);
        Tap(*creator()->_nextButton);
        Step();
        Tap(*creator()->_saveButton);
        return true;
    }
    // Spares a player the way there.
    void GivePet()
    {
        Get<Engine::TaskScope>().Start(
            Get<IUserProfileManager>().SavePet({.name = "Tom", .type = Online::PetType::Cat}));
        Get<IUserProfileManager>().SaveAvatar("Mia", {.headId = 5, .skinToneId = 3, .hairId = 12});
    }

    // For pictures: what the pet does else is left to chance, and which events run depends on the day.
    void CalmHome()
    {
        if (IsHome())
        {
            Home().Services.Get<World::MetaEventContainerView>().EventIconParentLeft->SetActive(false);
            if (PetAnimator* pet = Home().Pet())
                pet->SetPose(PetAnimationTrigger::Idle);
        }
        Step(10);
    }

    // From home into the next level.
    bool OpenLevel()
    {
        Tap(Home().Play);
        StepUntil([this] { return Get<PlayPopupView>().IsShown(); });
        Step(60); // until it has come in
        Tap(*Get<PlayPopupView>().playButtonView);
        return StepUntilIn("Game");
    }
    ConsentPopupView* Consent() { return Root->Stage().Root().FindInTree<ConsentPopupView>(); }

    // Where home has shown all that it shows by itself. Whatever waits for a tap gets one.
    bool StepUntilHome()
    {
        const auto isAtRest = [this]
        {
            const HomeParts home = Home();
            if (const auto& rewards = home.Services.Get<RewardPanelView>(); rewards.Owner().IsActive())
                Tap(*rewards.fullButton);
            // All that is hidden takes long to search, and this happens each frame.
            constexpr auto shown = Engine::Inactive::Skip;
            if (const auto* lesson = home.Scene.FindInTree<EventTutorialView>(shown);
                lesson && lesson->IsLive())
                Tap(*lesson->tapToContinueButton);
            if (home.EndlessOffers.closeButton->IsLive())
                Tap(*home.EndlessOffers.closeButton);
            if (const auto* offer = home.Scene.FindInTree<ShopOfferPopupView>(shown);
                offer && offer->closeButton->IsLive())
                Tap(*offer->closeButton);
            return home.Play.IsLive() && home.Services.Get<World::QueuedEventPopups>().HasBegun() &&
                   !home.Services.Get<WorldInputToggler>().IsAnythingLocked();
        };
        return StepUntilIn("World") && StepUntil(isAtRest);
    }
    // From wherever the player is.
    bool ComeHome()
    {
        const Engine::Task<> toHome = Root->Scenes().LoadWorldAsync(nullptr);
        Step(3); // until the old scene has gone
        return StepUntilHome();
    }
    bool IsHome() const { return Root->Scenes().Name() == "World"; }
    HomeParts Home() { return HomeParts(dynamic_cast<World::WorldScene&>(*Root->Scenes().Scene())); }
    template <class T>
    T& Get()
    {
        return Root->Services().Get<T>();
    }

    // Taps the way home on what a level ends with.
    bool LeaveLevelEnd()
    {
        const auto& stage = Root->Stage().Root();
        if (const auto* won = stage.FindInTree<Game::WinScreenView>(); won && won->Owner().IsActive())
        {
            Step(60); // until it has come in
            Tap(*won->playButton);
            return true;
        }
        if (const auto* lost = stage.FindInTree<Game::OutOfMovesView>();
            lost && lost->Owner().Get<Popup>().IsShown())
        {
            Step(60);
            Tap(*lost->EndButton);
            return true;
        }
        if (const auto& retry = Get<PlayPopupView>(); retry.Owner().IsActive())
        {
            Step(60);
            Tap(*retry.closeButton);
            return true;
        }
        return false;
    }

    // Swaps two cells, taps one, or the screen.
    void TouchBoard(const std::vector<Switcher::GridCoordinate>& cells)
    {
        WaitAfterPurchase();
        const auto& board = *Root->Stage().Root().FindInTree<Game::SwitcherGridView>();
        const auto pixelOf = [&](Switcher::GridCoordinate cell)
        { return board.Camera->ToScreen(board.Layout().GetWorldPosition(cell)); };
        if (cells.empty())
            Touch({270, 480}, {270, 480});
        else
            Touch(pixelOf(cells.front()), pixelOf(cells.back()));
    }

    // Wins a level whose board has settled.
    static void ReachGoals(Switcher::SwitcherSimulation& level)
    {
        Switcher::IGoalsHandler& goals = level.GetGoalsHandler();
        if (goals.GetCurrentGoalItems().empty()) // it is about a pet
            return goals.CompleteLevel();
        for (const Switcher::Goal& goal : goals.GetCurrentGoalItems())
            for (int missing = goal.Amount; missing > 0; --missing)
                goals.Decrement(goal.Type, goal.Color);
    }

    // Plays the open level to its end, and leaves it.
    void PlayLevel(const std::function<Switcher::MatchFound(Switcher::SwitcherSimulation&)>& choose)
    {
        auto* scene = dynamic_cast<LevelScene*>(Root->Scenes().Scene());
        Game::SwitcherGameController& controller = scene->Game().Controller();
        const auto isOver = [&] { return Root->Scenes().Scene() != scene; };
        StepUntil([&] { return controller.IsActive(); });
        for (int second = 0; second < 600 && !isOver(); ++second)
        {
            Step(40);
            if (isOver() || LeaveLevelEnd() || !controller.Simulation().IdleState().IsGridIdle())
                continue;
            const Switcher::TutorialHandler& lesson = controller.Simulation().Tutorial();
            if (lesson.IsTutorialActive())
                TouchBoard(lesson.CurrentTutorialStep().MatchingTiles);
            else
            {
                const Switcher::MatchFound swap = choose(controller.Simulation());
                TouchBoard({swap.first, swap.second});
            }
        }
    }

    // Sells everything, each price for as many euros as its name says.
    static std::vector<Engine::StoreProduct> Prices()
    {
        std::vector<Engine::StoreProduct> prices;
        for (const int euros : {1, 2, 3, 4, 6, 8, 10, 15, 20, 30, 40, 55, 80, 100})
            prices.push_back({.Id = ".iap_" + std::to_string(euros),
                              .PriceText = std::to_string(euros - 1) + ",99 €",
                              .Price = euros - 0.01,
                              .CurrencyCode = "EUR"});
        return prices;
    }

private:
    Engine::FrameClock _storeClock; // goes on while the game is closed

public:
    Engine::TemporaryFolder Folder;
    Engine::ScriptedStore Store{_storeClock, Prices()};
    Engine::ScriptedNotifications Notifications;
    Engine::ScriptedShareSheet ShareSheet;
    Engine::ScriptedSupportDesk SupportDesk;
    Online::ScriptedPlatform SignIn; // as on an Android phone
    Engine::IHapticDevice* Motor = nullptr;
    Engine::ISecretStore* Secrets = nullptr;
    Engine::ManualClock Clock{Engine::DateTime::FromUnixMilliseconds(Tests::FirstMorning)};
    std::unique_ptr<Shared::Root> Root;
    Engine::Vec2f ScreenSize{540, 960};
    int FramesPerSecond = 60;
    std::function<std::chrono::nanoseconds()> FrameTime; // where they differ
    Engine::Event<> Built;                               // before each start but the first
    Engine::Event<> Stepped;                             // after every frame, also those of touches
    std::chrono::milliseconds FramePause{8};             // so that a test doesn't outrun the network
    std::string Phone = "Ann's phone";
    std::string ClientVersion = "1.0.0";
    std::vector<std::string> OpenedLinks;
    bool HasQuit = false;

private:
    std::string Version() const override { return ClientVersion; }
    std::string DeviceModel() const override { return "Phone"; }
    std::string DeviceId() const override { return Phone; }
    bool OpenLink(const std::string& url) override
    {
        OpenedLinks.push_back(url);
        return true;
    }
    void Quit() override { HasQuit = true; }

    static inline int _games = 0;

    RootSettings _settings;
    std::filesystem::path _data;
    Engine::ScriptedDevice _device;
    Engine::NoGameServices _gameServices;
    LoggedAttributionSdk _attribution;
    LoggedAppAnalyticsSdk _appAnalytics;
    CrashReporting::LoggedCrashReportingSdk _crashReporting;
};

} // namespace Vorsk::Shared
