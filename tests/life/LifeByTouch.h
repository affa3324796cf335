#pragma once

#include "developer/PlayerByTouch.h"
#include "engine/base/Clock.h"
#include "engine/base/TemporaryFolder.h"
#include "kills/SmallDisk.h"
#include "life/Belongings.h"
#include "life/LifePlan.h"
#include "life/LifeServer.h"

#include <array>
#include <chrono>
#include <cstdint>
#include <filesystem>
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
    LifeByTouch(std::uint32_t seed, const Dialect& dialect);

    // Raises an error when something is wrong.
    void Do(const LifeStep& step);
    // Once all is well, everything that both phones and the server have is accounted for.
    void Settle();

    // Scenes take their time: he plays half as often, and not so much at once.
    static std::vector<LifeStep> Shorten(const std::vector<LifeStep>& plan);

private:
    struct Phone
    {
        std::unique_ptr<Developer::PlayerByTouch> Player;
        std::filesystem::path Data;
        Engine::Connection Stepped;
        Engine::Connection Paid;
        bool HasNetwork = true;
        bool HasBeenOffline = false; // for a moment, since he last came home
        int MinutesAhead = 0;
        PlayerId FirstPlayer = 0;
        std::map<std::string, std::string> Payments; // the store's products by receipt
        Amounts Booked;                              // for himself, when it was last looked at
    };

    void SettleTown();
    void SettleBrother();
    void LetOthersLive();
    void PlayElsewhere(PlayerId player, int levels);

    static void SlowDown(Shared::PlayedGame& game, int seed);
    Phone& TakeUp(int index);
    void Perform(const LifeStep& step, Phone& phone);
    void ComeHome(Phone& phone);
    void NoteDoubts(Shared::PlayedGame& game);
    void TryPlayButton(Phone& phone);
    void TapTwice(Phone& phone);
    void LetStoreAnswer(Engine::ScriptedStore& store);
    void TouchPet(Shared::PlayedGame& game);
    static void ClaimMissions(Developer::PlayerByTouch& player);
    void PlayLevel(Phone& phone);
    void SignIn(Phone& phone, const char* token);
    void PutAside(Phone& phone, std::chrono::nanoseconds time);
    void SetClock(Phone& phone, int minutesAhead);
    // Once everything is well the phone and the server have the same.
    void Compare(Phone& phone);
    void Audit(PlayerId himself);
    [[noreturn]] static void Complain(Phone& phone, const std::string& what);

    const std::uint32_t _seed;
    const Engine::TemporaryFolder _folder;
    const SmallDisk _disk{_folder / ""};
    Engine::ManualClock _clock{Engine::DateTime::FromUnixMilliseconds(LifeBegins * 1'000)};
    LifeServer _server{_clock};
    std::vector<PlayerId> _neighbours;
    std::array<Phone, 2> _phones;
    std::chrono::days _lastDay{};
    std::map<PlayerId, std::int32_t> _reached; // levels, as the server and a phone knew them
    std::map<PlayerId, WalletDoubts> _doubts;
    bool _isDiskFull = false;
    bool _hasLivedAhead = false; // and believed that events were over while they went on
    bool _hasForgotten = false;  // on a full disk, what the server may know
};

} // namespace Vorsk::Tests
