/*
 * Sets up a test server with a player, Ann, and a game that plays on her phone. TownOfAnn writes
 * the server's side: profiles, friend lists and requests between players. Visitor drives the
 * game's side: ComeHome signs in and loads the world, GoTo and OpenTab move about, and Windows
 * turns the page into strings that a test can compare. FriendsPage joins the two, with the server
 * built before the game that connects to it. What a test writes before ComeHome is there when the
 * game first asks; later writes reach it by a push or a new request.
 */
#pragma once

#include "FirstMorning.h"
#include "app/PlayedGame.h"
#include "app/ServerSettings.h"
#include "core/storage/Storage.h"
#include "economy/GameToWorldContext.h"
#include "engine/base/Json.h"
#include "online/ISignInService.h"
#include "online/SocialRecords.h"
#include "people/IFriendManager.h"
#include "people/PlayerTutorialData.h"
#include "people/social/SocialContactRequestView.h"
#include "people/social/SocialContactView.h"
#include "people/social/SocialScreenView.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/WorldScene.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/NavBarView.h"
#include "world/social/SocialScreenController.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Vorsk::World
{

using namespace Shared;

// A town with its server. Ann has a cat, her first friendship coin, and stands at level 20.
struct TownOfAnn
{
    TownOfAnn()
    {
        Settle(Ann, "Ann", 100, 20);
        Server.Write(Ann, "/wallet/items", R"({"14":1})");
    }

    // The level goes to two places, the progression that the player's own game reads and the
    // profile that others see. Looks follow from the id: id 30 gets skin tone 1 + 30 % 9 = 4 and
    // hair 30 % 29 = 1. The name goes into the JSON unescaped, so it must hold no quotes.
    void Settle(std::int64_t id, const std::string& name, int pet, int level)
    {
        Server.Write(id, "/progression/currentLevel", std::to_string(level));
        Server.Write(id, "/profile",
                     R"({"id":)" + std::to_string(id) + R"(,"name":")" + name +
                         R"(","country":"DE","avatar":{"headId":5,"skinToneId":)" +
                         std::to_string(1 + id % 9) + R"(,"hairId":)" + std::to_string(id % 29) +
                         R"(},"pet":{"name":"Tom","type":)" + std::to_string(pet) +
                         R"(,"colorId":2},"level":)" + std::to_string(level) + R"(,"lastSeen":)" +
                         std::to_string(Tests::FirstMorning) + "}");
    }
    // The id comes from the phone's name, so a test can find Bob again with PlayerOf("Bob's
    // phone").
    std::int64_t Meet(const std::string& name, int level, int pet = 200)
    {
        const std::int64_t id = Server.PlayerOf(name + "'s phone");
        Settle(id, name, pet, level);
        return id;
    }
    // Replaces Ann's whole record, pending invitations included, and leaves the friends' own lists
    // as they are. An empty vector gives an empty list.
    void BeFriends(const std::vector<std::int64_t>& friends)
    {
        std::string list;
        for (const std::int64_t id : friends)
            list +=
                (list.empty() ? "" : ",") + (R"({"id":)" + std::to_string(id) + R"(,"since":1,"type":0})");
        Server.Write(Ann, "/friends", R"({"assignedCount":0,"list":[)" + list + R"(],"pending":[]})");
    }
    // To be Ann's friend.
    void Ask(std::int64_t other)
    {
        Server.Call(other, "FriendService.SendFriendRequest",
                    R"({"userId":)" + std::to_string(Ann) + R"(,"fromCode":false})");
    }
    // As the server knows them.
    std::vector<std::int64_t> FriendsOf(std::int64_t id)
    {
        std::vector<std::int64_t> friends;
        for (const auto& friendship :
             Engine::FromJson<Online::PlayerFriends>(Server.Read(id, "/friends")).list)
            friends.push_back(friendship.id);
        return friends;
    }

    // Must stay above Ann, whose initializer already asks the server for her id.
    Tests::GameServer Server{Tests::GameServer::Security::Tls};
    const std::int64_t Ann = Server.PlayerOf("Ann's phone");
};

// A player at home, and on his friends' page.
struct Visitor
{
    explicit Visitor(const Tests::GameServer& server, std::string phone = "Ann's phone",
                     bool knowsLessons = true)
        : Lessons{.hasSeenSocialGiftTutorial = knowsLessons, .hasSeenNeighbor1Tutorial = knowsLessons}
        , Game(SettingsFor(server))
    {
        Game.Phone = std::move(phone);
    }

    // The ASSERTs leave just this method, so a test goes on after a failure here. When the lessons
    // are still to come, somebody must be Ann's friend beforehand, or the wait for a profile runs
    // out.
    void ComeHome()
    {
        ASSERT_TRUE(Game.Agree() && Game.StepUntilBegun());
        ASSERT_TRUE(Game.StepUntil([this] { return Game.Get<Online::ISignInService>().IsSignedIn(); }));
        // A level above 1 shows that the server's progress has arrived.
        ASSERT_TRUE(
            Game.StepUntil([this] { return Game.Get<ILevelProgressionManager>().CurrentLevel() > 1; }));
        auto& lessons = Game.Get<IMutableStorage<PlayerTutorialData>>();
        lessons.Data() = Lessons;
        lessons.Save();
        // Lessons come after a level, and are about somebody.
        std::shared_ptr<GameToWorldContext> won;
        if (!Lessons.hasSeenSocialGiftTutorial)
        {
            won = std::make_shared<GameToWorldContext>();
            won->Empty = false;
            won->CompletedLevel = true;
            ASSERT_TRUE(
                Game.StepUntil([this] { return !Game.Get<IFriendManager>().FriendProfiles().empty(); }));
            Game.Get<IMutableStorage<GameToWorldContext>>().Data() = *won;
        }
        const Engine::Task<> toHome = Game.Root->Scenes().LoadWorldAsync(won);
        ASSERT_TRUE(Game.StepUntil([&] { return toHome.IsDone(); }));
        // After a won level the lesson may hold the input, so there the tests wait for its popup
        // themselves.
        if (!won)
            ASSERT_TRUE(
                Game.StepUntil([this] { return !Get<WorldInputToggler>().IsAnythingLocked(); }, 1200));
    }

    // Null while another scene than the world is loaded. Get dereferences it, so it needs a world
    // that has come up.
    WorldScene* Scene() { return dynamic_cast<WorldScene*>(Game.Root->Scenes().Scene()); }
    template <class T>
    T& Get()
    {
        return Scene()->Services().Get<T>();
    }

    // The frames afterwards give the page time to react and move. Tests that need the moment right
    // after a tap use Game.Tap instead.
    void Tap(const Engine::Component& target, int frames = 40)
    {
        Game.Tap(target);
        Game.Step(frames);
    }
    void GoTo(MetaScreenId id)
    {
        Tap(*Get<NavBarView>().GetButtonIconRect(id).Owner().Parent()->Find<ButtonView>(), 60);
    }
    void OpenTab(SocialTab tab) { Tap(*Get<SocialScreenView>().tabs->tabData[std::size_t(tab)].tabButton); }

    // Who asks for friendship, as long as somebody does.
    FriendRequestItemView* FirstRequest()
    {
        auto& list = Get<SocialContactRequestView>().requestListContainer->Owner();
        return list.FindInTree<FriendRequestItemView>();
    }
    [[nodiscard]] bool OpenRequests()
    {
        ComeHome();
        GoTo(MetaScreenId::Social);
        OpenTab(SocialTab::Requests);
        return Game.StepUntil([this] { return FirstRequest() && FirstRequest()->Owner().IsActive(); }, 600);
    }

    // What a player reads on the windows of the house.
    std::vector<std::string> Windows()
    {
        std::vector<std::string> windows;
        for (const auto& slot : Get<SocialContactView>().friendSlotByIndex)
            windows.push_back(slot->HasActiveFriend()
                                  ? slot->playerName->Content + " " + slot->levelLabel->Content
                              : slot->pendingSlotRect->Owner().IsActiveSelf() ? "asked"
                                                                              : "free");
        while (!windows.empty() && windows.back() == "free")
            windows.pop_back();
        return windows;
    }

    PlayerTutorialData Lessons;
    PlayedGame Game;
};

// The order of the bases matters: Visitor's constructor takes the Server that TownOfAnn has built,
// and the game is destroyed before the server.
class FriendsPage : public testing::Test, protected TownOfAnn, protected Visitor
{
protected:
    explicit FriendsPage(bool knowsLessons = true)
        : Visitor(Server, "Ann's phone", knowsLessons)
    {
    }
};

} // namespace Vorsk::World
