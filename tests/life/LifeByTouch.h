#pragma once

#include "developer/PlayerByTouch.h"
#include "engine/base/TemporaryFolder.h"
#include "kills/SmallDisk.h"
#include "life/LifePlan.h"
#include "tests/backend/GameServer.h"

#include <array>
#include <chrono>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Vorsk::Tests
{

// A planned life in the whole game: two phones with all their scenes, touched by the player, and a server in
// a town with others. What isn't as it should be is told in words.
class LifeByTouch
{
public:
    LifeByTouch(std::uint32_t seed, int days);

    // Until something is wrong. False then.
    bool Live();
    // What is wrong, and all that led there.
    std::string Tell() const;

private:
    struct Phone
    {
        std::unique_ptr<Developer::PlayerByTouch> Player;
        std::array<Engine::Connection, 3> Connections;
        bool IsOffline = false;
        int HoursAhead = 0;
        GameServer::PlayerId User = 0; // of whom the server knows everything
    };

    Phone& Use(int index);
    void Do(const LifeStep& step);
    void SignIn(Phone& phone, const std::string& token);
    void PutAside(Phone& phone, std::chrono::nanoseconds time);
    void ChangeServer(LifeDeed deed);

    void PlayElsewhere(const Phone& phone, int levels);

    void SettleTown();
    void KeepBooks(Phone& phone);
    void CheckBooks(Phone& phone);

    void Complain(const std::string& what);

    const std::uint32_t _seed;
    const std::vector<LifeStep> _steps;
    const Engine::TemporaryFolder _folder;
    const SmallDisk _disk{_folder / ""};
    GameServer _server{GameServer::Security::Tls};
    std::vector<GameServer::PlayerId> _others;
    std::array<Phone, 2> _phones;
    std::chrono::nanoseconds _now{}; // the true time since the first start
    LifeDeed _serversMood = LifeDeed::ServerIsWell;
    bool _isServerUp = true;
    std::vector<std::string> _told;
    std::string _wrong;
};

} // namespace Vorsk::Tests
