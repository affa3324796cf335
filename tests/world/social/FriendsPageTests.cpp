#include "FriendsPage.h"

#include <string>
#include <vector>

namespace Vorsk::World
{

using Names = std::vector<std::string>;
using Ids = std::vector<std::int64_t>;

TEST_F(FriendsPage, ShowsFriendsMostAdvancedFirst)
{
    BeFriends({Meet("Bob", 12), Meet("Cleo", 40, 100), Meet("Dora", 25)});
    ComeHome();
    GoTo(MetaScreenId::Social);
    EXPECT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Cleo 40", "Dora 25", "Bob 12"}; }, 600));
}

TEST_F(FriendsPage, MakesFriendsOfWhoAsksOnce)
{
    const std::int64_t bob = Meet("Bob", 12);
    const std::int64_t cleo = Meet("Cleo", 40, 100);
    ComeHome();
    for (const std::int64_t other : {bob, cleo})
        Ask(other);
    GoTo(MetaScreenId::Social);
    const auto& requests = Get<SocialContactRequestView>();
    ASSERT_TRUE(Game.StepUntil([&] { return requests.notificationBubble->_amount->Content == "2"; }, 600));
    OpenTab(SocialTab::Requests);
    const auto rows = [&] {
        return requests.requestListContainer->Owner().AllInTree<FriendRequestItemView>(
            Engine::Inactive::Skip);
    };
    ASSERT_TRUE(Game.StepUntil([&] { return rows().size() == 2; }, 600));

    Game.Tap(*rows()[0]->acceptButton);
    Game.Tap(*rows()[0]->acceptButton);
    EXPECT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Bob 12"}; }, 600));
    EXPECT_EQ(FriendsOf(Ann), Ids{bob});
    EXPECT_EQ(FriendsOf(bob), Ids{Ann});

    OpenTab(SocialTab::Requests);
    Tap(*rows()[0]->declineButton);
    EXPECT_TRUE(Game.StepUntil([&] { return requests.noRequestsDisplay->IsActive(); }, 600));
    EXPECT_EQ(FriendsOf(cleo), Ids{});
}

} // namespace Vorsk::World
