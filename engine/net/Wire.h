#pragma once

#include "engine/net/Address.h"
#include "engine/net/IHttpClient.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/status.hpp>

#include <chrono>
#include <exception>
#include <functional>
#include <string>
#include <vector>

namespace Engine::Detail
{

class NetworkThread;

using PlainStream = boost::beast::tcp_stream;
using SecureStream = boost::asio::ssl::stream<PlainStream>;

// The way to a server, on the network thread: name look-up, TCP and TLS, and one deadline over these and
// whatever follows. For the source files of this folder only: slow to compile.
class Wire
{
public:
    Wire(NetworkThread& network, Address address);

    // What the connection is about to do, for the text of an error.
    const char* Step = "";

    const Address& To() const { return _address; }

    // What is to be done then also keeps the wire alive until then.
    void SetDeadline(std::chrono::milliseconds limit, std::function<void()> onLate);
    void LiftDeadline();

    // Raises an error when it fails or the wire is cut meanwhile.
    boost::asio::awaitable<void> OpenAsync(PlainStream& stream);
    // Only a server that can prove its name.
    boost::asio::awaitable<void> OpenAsync(SecureStream& stream);

    // Ends every pending operation. False when it was cut before.
    bool Cut(PlainStream& stream);

    std::string Late() const;
    std::string Failure(std::exception_ptr error) const;

private:
    boost::asio::awaitable<void> ConnectAsync(PlainStream& stream,
                                              const std::vector<boost::asio::ip::tcp::endpoint>& places);

    NetworkThread& _network;
    Address _address;
    boost::asio::steady_timer _lookUp;
    boost::asio::steady_timer _deadline;
    bool _isCut = false;
};

// "404 Not Found"
std::string StatusText(boost::beast::http::status status);

// Whether the headers can be sent as they are, without one reading as another.
bool AreValid(const HttpHeaders& headers);

} // namespace Engine::Detail
