#pragma once

#include <chrono>
#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Engine
{

namespace Detail
{
class NetworkThread;
}

struct NetworkSettings
{
    // The authorities to trust in place of the system's, as PEM text.
    std::string TrustedCertificates = {};

    // A longer answer or message ends its connection.
    std::size_t MaxReceivedSize = 8 << 20;

    // The addresses of a host, as texts. It may take its time: nobody waits for it. Empty: the system is
    // asked.
    std::function<std::vector<std::string>(const std::string& host)> LookUp = {};

    // For a websocket to open, from the name look-up on.
    std::chrono::milliseconds HandshakeTimeout = std::chrono::seconds(10);

    // How long a server may take to agree to a close.
    std::chrono::milliseconds CloseTimeout = std::chrono::seconds(3);

    // A websocket that gives no sign of life for so long is taken for dead. The server is asked for one
    // after half of it.
    std::chrono::milliseconds SilenceTimeout = std::chrono::seconds(30);

    // The websocket of a game that hasn't looked for messages for so long is closed. In the background its
    // questions for signs of life would keep the phone's radio awake, and the server may hang up on it.
    std::chrono::milliseconds LongestAbsence = std::chrono::seconds(30);
};

class Worker;

// The thread that all connections share. The application owns it, makes the clients with it, and destroys
// them first. Results reach the main thread when the worker delivers.
class Network
{
public:
    explicit Network(Worker& worker, NetworkSettings settings = {});
    ~Network();
    Network(const Network&) = delete;
    Network& operator=(const Network&) = delete;

private:
    friend class BackgroundHttpClient;
    friend class HttpClient;
    friend class Websocket;

    std::unique_ptr<Detail::NetworkThread> _thread;
};

} // namespace Engine
