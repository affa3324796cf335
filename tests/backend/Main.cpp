#include "engine/base/DateTime.h"
#include "engine/base/Files.h"
#include "tests/backend/GameServer.h"

#include <cstdint>
#include <exception>
#include <filesystem>
#include <iostream>
#include <sstream>
#include <string>

using namespace Vorsk::Tests;

namespace
{

// Who lives here before the first player comes, and moves in with those who get far enough.
void Settle(GameServer& server)
{
    std::string ids;
    int level = 12;
    for (const std::string name : {"Mia", "Oskar", "Lin", "Yusuf", "Ida", "Tom"})
    {
        const std::string id = std::to_string(server.PlayerOf(name + "'s phone"));
        const int number = std::stoi(id);
        level += 4;
        server.Write(number, "/profile",
                     R"({"id":)" + id + R"(,"name":")" + name +
                         R"(","country":"DE","avatar":{"headId":5,"skinToneId":)" +
                         std::to_string(1 + number % 4) + R"(,"hairId":)" + std::to_string(4 * number) +
                         R"(},"pet":{"name":")" + name + R"('s pet","type":)" +
                         (number % 2 == 0 ? "100" : "200") + R"(,"colorId":)" + id + R"(},"level":)" +
                         std::to_string(level) + R"(,"lastSeen":0,"created":1700000000000})");
        ids += (ids.empty() ? "" : ",") + id;
    }
    server.Write(GameServer::World, "/neighbours", "[" + ids + "]");
    for (const char* version : {"/releaseInfo/latest", "/releaseInfo/minimum"}) // any will do
        server.Write(GameServer::World, version, R"({"major":0,"minor":0,"patch":0})");
}

std::string Do(GameServer& server, const std::string& line)
{
    std::istringstream words(line);
    GameServer::PlayerId player = 0;
    std::string what, json;
    words >> player >> what;
    std::getline(words >> std::ws, json);
    if (!what.starts_with('/'))
        return server.Call(player, what, json);
    if (!json.empty())
        server.Write(player, what, json);
    return server.Read(player, what);
}

} // namespace

// A server to play with. It says how to start the game, and lets players do what is typed, or what they have
// be read and changed:
//     3 FriendService.SendSocialGift {"id":9}
//     9 /progression/currentLevel
//     9 /saveTargets {"ids":[{"id":3}]}
int main()
{
    GameServer server(GameServer::Security::Tls);
    server.SetTime(Engine::DateTime::UtcNow().UnixMilliseconds()); // by which the game goes
    Settle(server);
    const std::string url = server.Url("");
    const std::string port = url.substr(url.rfind(':') + 1);
    const auto certificate = std::filesystem::temp_directory_path() / ("switcher-server-" + port + ".pem");
    Engine::WriteFileSafely(certificate, server.Certificate());
    std::cout << "SSL_CERT_FILE=" << certificate.string()
              << " SWITCHER_BACKEND=" << url.substr(url.find("//") + 2) << " ./play" << std::endl;
    for (std::string line; std::getline(std::cin, line);)
        try
        {
            std::cout << Do(server, line) << std::endl;
        }
        catch (const std::exception& error)
        {
            std::cout << error.what() << std::endl;
        }
}
