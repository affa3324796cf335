#pragma once

#include "engine/net/Network.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ssl/context.hpp>

#include <functional>
#include <thread>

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
    boost::asio::ssl::context& Tls() { return _tls; }

    // The main thread runs the result at the worker's next delivery.
    void Tell(std::function<void()> result);

private:
    Worker& _worker;
    const NetworkSettings _settings;
    boost::asio::ssl::context _tls;
    boost::asio::io_context _io;
    std::thread _thread;
};

} // namespace Engine::Detail
