#pragma once

#include "engine/base/Record.h"

#include <boost/describe/enum.hpp>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdint>
#include <cstdio>
#include <optional>
#include <random>
#include <string>
#include <utility>
#include <vector>

// What happens to a player in his first weeks with the game, as plain data: one seed, the same life again.
// Each step stands for itself, so a life stays one when steps are left out, and who looks for a fault can
// leave out all that it doesn't need.
namespace Vorsk::Tests
{

enum class LifeDeed
{
    Start, // the game, if it doesn't run
    Close,

    // At home and in levels. The pets at home eat with each level that is won.
    PlayLevel, // the next one, to its end
    ClaimMissions,
    VisitEvents, // joins races, duels and the show, and takes what is won there
    MakeFriends, // accepts who asks, and asks somebody
    OpenGifts,   // and takes the lives of friends
    SendGift,
    TakeRevenge, // wants to lure the pet of who has lured his own
    Shop,        // buys something for money
    ChangeName,
    SignInAsHimself, // so that both of his phones have one account
    SignInAsBrother, // who has an account of his own
    PutPhoneAside,   // for Amount minutes, with the game open

    // What goes wrong, until its opposite comes. Those of the server hold for both phones.
    LoseConnection,
    FindConnection,
    SetClock, // of the phone, Amount minutes ahead of the true time, or behind it
    FillDisk,
    FreeDisk,
    ServerIsWell,
    ServerIsSlow,
    ServerIsSilent, // takes all calls, and never answers
    ServerIsMad,    // answers nonsense
    ServerIsClosed, // refuses everybody
    BreakCall,      // one by itself: the Amount-th of those that the server knows
    MendCall,
    ListNoEvents,
    ListEvents,
    BringLevels, // Amount new ones

    // What others and the server do at some moment soon after, mostly in the middle of what he does next.
    EndFriendship,
    AskForFriendship,
    LeaveGame,     // for good, or until somebody changes
    ChangeProfile, // to what his version may not know
    GiveGift,
    LurePet,
    BringPetHome,
    MoveRacers,
    ChangeEvent, // one ends early, lasts longer, or begins
    ChangeRelease,
    CutConnection,
    FreezeServer, // for seconds
    RefuseLogins  // for a minute at most
};

BOOST_DESCRIBE_ENUM(LifeDeed, Start, Close, PlayLevel, ClaimMissions, VisitEvents, MakeFriends, OpenGifts,
                    SendGift, TakeRevenge, Shop, ChangeName, SignInAsHimself, SignInAsBrother, PutPhoneAside,
                    LoseConnection, FindConnection, SetClock, FillDisk, FreeDisk, ServerIsWell, ServerIsSlow,
                    ServerIsSilent, ServerIsMad, ServerIsClosed, BreakCall, MendCall, ListNoEvents,
                    ListEvents, BringLevels, EndFriendship, AskForFriendship, LeaveGame, ChangeProfile,
                    GiveGift, LurePet, BringPetHome, MoveRacers, ChangeEvent, ChangeRelease, CutConnection,
                    FreezeServer, RefuseLogins)

// In Unix seconds, at eight in the morning (UTC).
constexpr std::int64_t LifeBegins = 1'800'000'000;

struct LifeStep
{
    std::chrono::seconds Time{}; // since the first start; later when the step before it takes longer
    int Phone = 0;               // one of his two
    LifeDeed Deed = {};
    int Amount = 0;
    std::optional<std::chrono::milliseconds> DiesAfter = {}; // the game is killed in the middle of it
    std::uint32_t Luck = 0; // all that the step leaves open is drawn from it, such as whether a level is won
};

// "day 12, 08:14, phone 2: PlayLevel, dies after 3120 ms"
inline std::string ToString(const LifeStep& step)
{
    const auto minutes = static_cast<int>(step.Time.count() / 60);
    std::array<char, 60> when{};
    std::snprintf(when.data(), when.size(), "day %d, %02d:%02d, phone %d: ", minutes / 1440 + 1,
                  minutes / 60 % 24, minutes % 60, step.Phone + 1);
    return when.data() + std::string(Engine::EnumName(step.Deed)) +
           (step.Amount == 0 ? "" : " " + std::to_string(step.Amount)) +
           (step.DiesAfter ? ", dies after " + std::to_string(step.DiesAfter->count()) + " ms" : "");
}

class LifePlan
{
public:
    static constexpr int Holiday = 20; // the day on which he plays as much as he can, and may fill his yard

    // The steps in their order.
    static std::vector<LifeStep> Make(std::uint32_t seed, int days)
    {
        LifePlan plan(seed);
        if (seed % 10 == 0) // his first connection comes late
        {
            plan.Add({}, 0, LoseConnection);
            plan.Add(plan.DrawTime(std::chrono::days(days)), 0, FindConnection);
        }
        for (int day = 0; day < days; ++day)
            plan.PlanDay(day, days);
        std::ranges::stable_sort(plan._steps, {}, &LifeStep::Time);
        return std::move(plan._steps);
    }

    // Others don't wait until he has put his phone away.
    static std::vector<LifeStep> WithOthers(std::uint32_t seed, const std::vector<LifeStep>& plan)
    {
        LifePlan life(seed);
        for (const LifeStep& step : plan)
        {
            constexpr int kinds = static_cast<int>(RefuseLogins) - static_cast<int>(EndFriendship) + 1;
            if (step.Deed >= PlayLevel && step.Deed <= PutPhoneAside && life.Draw(3) == 0)
                life.Add(step.Time, step.Phone,
                         static_cast<LifeDeed>(static_cast<int>(EndFriendship) + life.Draw(kinds)));
            life._steps.push_back(step);
        }
        return std::move(life._steps);
    }

private:
    using Time = std::chrono::seconds;
    using enum LifeDeed;
    static constexpr Time midnight = std::chrono::days(1) - Time(LifeBegins) % std::chrono::days(1);

    explicit LifePlan(std::uint32_t seed)
        : _random(seed)
    {
    }

    int Draw(int limit) { return static_cast<int>(_random() % static_cast<std::uint32_t>(limit)); }
    Time DrawTime(Time limit) { return Time(Draw(static_cast<int>(limit.count()))); }

    void Add(Time time, int phone, LifeDeed deed, int amount = 0)
    {
        _steps.push_back({time, phone, deed, amount, {}, static_cast<std::uint32_t>(_random())});
    }

    void PlanDay(int day, int days)
    {
        using namespace std::chrono_literals;
        const Time morning = 24h * day;
        if (day > 0 && Draw(8) == 0)
            return; // without playing
        PlanTrouble(morning);
        for (int session = 1 + Draw(3); session > 0; --session)
        {
            const bool hasSecondPhone = day * 4 > days * _secondPhoneAt;
            const int phone = hasSecondPhone && Draw(3) == 0 ? 1 : 0;
            const Time start = Draw(8) == 0 ? morning + midnight - DrawTime(15min)
                                            : morning + (day == 0 ? 0s : 6h) + DrawTime(17h);
            PlanSession(start, phone, day == Holiday ? 30 : 1 + Draw(_levelsAtOnce));
            if (hasSecondPhone && Draw(8) == 0)
                PlanSession(start + DrawTime(10min), 1 - phone, 1 + Draw(_levelsAtOnce)); // both at once
        }
    }

    // A few days may pass until it is over.
    void PlanTrouble(Time morning)
    {
        using namespace std::chrono_literals;
        struct Trouble
        {
            LifeDeed Begin;
            LifeDeed End;
        };
        constexpr std::array troubles = {Trouble{LoseConnection, FindConnection},
                                         Trouble{LoseConnection, FindConnection},
                                         Trouble{SetClock, SetClock},
                                         Trouble{SetClock, SetClock},
                                         Trouble{FillDisk, FreeDisk},
                                         Trouble{ServerIsSlow, ServerIsWell},
                                         Trouble{ServerIsSilent, ServerIsWell},
                                         Trouble{ServerIsMad, ServerIsWell},
                                         Trouble{ServerIsClosed, ServerIsWell},
                                         Trouble{BreakCall, MendCall},
                                         Trouble{BreakCall, MendCall},
                                         Trouble{BreakCall, MendCall},
                                         Trouble{ListNoEvents, ListEvents}};
        if (Draw(15) == 0)
            Add(morning + DrawTime(24h), 0, BringLevels, 1 + Draw(60));
        if (Draw(3) != 0)
            return;
        const Trouble& trouble = troubles.at(static_cast<std::size_t>(Draw(troubles.size())));
        const int phone = Draw(2);
        const Time begin = morning + DrawTime(24h);
        constexpr int day = 24 * 60;
        constexpr int since1970 = LifeBegins / 60;
        constexpr std::array errors = {-since1970, -400 * day, -26 * 60, -3 * 60,  5,
                                       60,         5 * 60,     30 * 60,  20 * day, 400 * day};
        const int amount = trouble.Begin == SetClock
                               ? errors.at(static_cast<std::size_t>(Draw(errors.size())))
                           : trouble.Begin == BreakCall ? Draw(1'000)
                                                        : 0;
        Add(begin, phone, trouble.Begin, amount);
        Add(begin + (Draw(4) == 0 ? DrawTime(72h) : DrawTime(3h)), phone, trouble.End);
    }

    void PlanSession(Time time, int phone, int levels)
    {
        using namespace std::chrono_literals;
        constexpr std::array chores = {ClaimMissions, ClaimMissions, VisitEvents, VisitEvents,
                                       VisitEvents,   MakeFriends,   OpenGifts,   OpenGifts,
                                       SendGift,      TakeRevenge,   Shop,        ChangeName};
        const auto next = [&](LifeDeed deed, int amount = 0)
        {
            Add(time, phone, deed, amount);
            if (Draw(40) == 0)
                _steps.back().DiesAfter =
                    std::chrono::milliseconds(Draw(3) == 0 ? Draw(150'000) : Draw(5'000));
            time += deed == PlayLevel ? 2min + DrawTime(2min) : 5s + DrawTime(1min);
        };
        next(Start);
        if (phone == 1 && !std::exchange(_hasSignedIn, true))
            next(SignInAsHimself);
        else if (Draw(60) == 0)
            next(Draw(2) == 0 ? SignInAsBrother : SignInAsHimself);
        for (; levels > 0; --levels)
        {
            next(PlayLevel);
            if (Draw(3) == 0)
                next(chores.at(static_cast<std::size_t>(Draw(chores.size()))));
            if (Draw(12) == 0)
                next(PutPhoneAside, 1 + Draw(Draw(3) == 0 ? 600 : 10));
            if (Draw(50) == 0)
                next(Draw(2) == 0 ? LoseConnection : FindConnection);
        }
        if (Draw(6) != 0)
            next(Close);
    }

    std::mt19937 _random;
    std::vector<LifeStep> _steps;
    const int _levelsAtOnce = Draw(6) == 0 ? 30 : 3 + Draw(8);
    const int _secondPhoneAt = Draw(6); // quarters of the life; 4 and 5 are never
    bool _hasSignedIn = false;
};

} // namespace Vorsk::Tests
