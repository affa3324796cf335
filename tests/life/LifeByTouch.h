#pragma once

#include "developer/PlayerByTouch.h"
#include "engine/base/Clock.h"
#include "engine/base/TemporaryFolder.h"
#include "kills/SmallDisk.h"
#include "life/LifePlan.h"
#include "life/LifeServer.h"

#include <array>
#include <chrono>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Vorsk::Tests
{

// A player who lives as planned with the whole game on two phones, and does nothing but touch their screens.
class LifeByTouch
{
public:
    explicit LifeByTouch(std::uint32_t seed);

    // Raises an error when something is wrong.
    void Do(const LifeStep& step);

    // Scenes take their time: he plays half as often, and not so much at once.
    static std::vector<LifeStep> Shorten(const std::vector<LifeStep>& plan);

private:
    struct Phone
    {
        std::unique_ptr<Developer::PlayerByTouch> Player;
        Engine::Connection Stepped;
        bool HasNetwork = true;
        int HoursAhead = 0;
    };

    void SettleTown();
    void LetOthersLive();
    void PlayElsewhere(PlayerId player, int levels);

    Phone& TakeUp(int index);
    void Perform(const LifeStep& step, Phone& phone);
    void PlayLevel(Phone& phone);
    void SignIn(Phone& phone, const char* token);
    void PutAside(Phone& phone, std::chrono::nanoseconds time);
    void SetClock(Phone& phone, int hoursAhead);
    // Once everything is well the phone and the server have the same.
    void Compare(Phone& phone);
    [[noreturn]] static void Complain(Phone& phone, const std::string& what);

    const std::uint32_t _seed;
    const Engine::TemporaryFolder _folder;
    const SmallDisk _disk{_folder / ""};
    Engine::ManualClock _clock{Engine::DateTime::FromUnixMilliseconds(1'800'000'000'000)};
    LifeServer _server{_clock};
    std::vector<PlayerId> _neighbours;
    std::array<Phone, 2> _phones;
    std::chrono::days _lastDay{};
    std::map<PlayerId, std::int32_t> _reached; // levels, as the server and a phone knew them
};

} // namespace Vorsk::Tests
