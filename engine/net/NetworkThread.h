#pragma once

#include "engine/net/Network.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/steady_timer.hpp>

#include <functional>
#include <future>
#include <memory>
#include <string>
#include <thread>
#include <vector>

namespace Engine::Detail
{

// Where the connections live, and the way from there to the main thread. For the source files of this folder
// only: slow to compile.
class NetworkThread
{
public:
    NetworkThread(Worker& worker, NetworkSettings settings);
    ~NetworkThread();

    const NetworkSettings& Settings() const { return _settings; }
    boost::asio::io_context& Io() { return _io; }
    boost::asio::ssl::context& Tls() { return *_tls.get(); }

    // The places of a server, asked for on a thread that nobody has to wait for: name servers can be silent
    // for half a minute, and a question to them can't be taken back. Cancelling `wait` gives it up.
    boost::asio::awaitable<std::vector<boost::asio::ip::tcp::endpoint>>
    LookUpAsync(std::string host, std::string port, boost::asio::steady_timer& wait);

    // The main thread runs the result at the worker's next delivery.
    void Tell(std::function<void()> result);

private:
    struct LookUps;

    Worker& _worker;
    const NetworkSettings _settings;
    std::shared_future<std::shared_ptr<boost::asio::ssl::context>> _tls;
    boost::asio::io_context _io;
    std::shared_ptr<LookUps> _lookUps;
    std::thread _thread;
};

} // namespace Engine::Detail
