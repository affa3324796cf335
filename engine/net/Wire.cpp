/*
 * Opens the way to one server in coroutines: it looks up the host, tries its places in turn over
 * TCP and, for a secure stream, adds the TLS handshake. Each stage sets Step first, so that Late
 * and Failure can name what was under way. Cut cancels what is pending and sets _isCut, which the
 * coroutines test after a wait, before they would open another socket. Nothing is locked, so all
 * of it has to run on the network thread.
 */
#include "engine/net/Wire.h"

#include "engine/net/NetworkThread.h"

#include <boost/asio/redirect_error.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/use_awaitable.hpp>

#include <algorithm>
#include <utility>

namespace Engine::Detail
{

namespace asio = boost::asio;
using boost::system::system_error;

Wire::Wire(NetworkThread& network, Address address)
    : _network(network)
    , _address(std::move(address))
    , _lookUp(network.Io())
    , _deadline(network.Io())
{
}

void Wire::SetDeadline(std::chrono::milliseconds limit, std::function<void()> onLate)
{
    // Moving the expiry cancels the wait of an earlier deadline, whose handler then gets an error
    // and does nothing.
    _deadline.expires_after(limit);
    // The deadline may have been lifted or moved after it passed.
    _deadline.async_wait(
        [this, onLate = std::move(onLate)](boost::system::error_code error)
        {
            // A handler that is already queued can't be cancelled and comes without an error.
            // After LiftDeadline the expiry is the latest possible time, so this test still stops
            // it.
            if (!error && _deadline.expiry() <= std::chrono::steady_clock::now())
                onLate();
        });
}

void Wire::LiftDeadline()
{
    _deadline.expires_at(std::chrono::steady_clock::time_point::max());
}

asio::awaitable<void> Wire::OpenAsync(PlainStream& stream)
{
    Step = "Looking up the server";
    const auto places = co_await _network.LookUpAsync(_address.Host, _address.Port, _lookUp);
    // A cut during the look-up finds no open socket to close. Without this test ConnectAsync would
    // open one afterwards.
    if (_isCut)
        throw system_error(asio::error::operation_aborted);

    Step = "Connecting";
    co_await ConnectAsync(stream, places);
    stream.socket().set_option(asio::ip::tcp::no_delay(true));
}

// A place that doesn't answer soon is left for the next one. When none does, all get more time.
asio::awaitable<void> Wire::ConnectAsync(PlainStream& stream,
                                         const std::vector<asio::ip::tcp::endpoint>& places)
{
    // Each place gets 750 ms in the first round, then 1500, then 3000. As long as places time out,
    // only a connection or Cut ends the rounds.
    for (std::chrono::milliseconds patience(750);; patience *= 2)
    {
        bool isWorthAnotherTry = false;
        boost::system::error_code error;
        for (const auto& place : places)
        {
            stream.socket().close(error); // one that has been refused can't be used for another place
            // A single place has no other to give way to, so it gets no limit here.
            if (places.size() > 1)
                stream.expires_after(patience);
            co_await stream.async_connect(place, asio::redirect_error(asio::use_awaitable, error));
            // The limit would otherwise go on to count for later reads and writes on the stream.
            stream.expires_never();
            if (!error)
                co_return;
            if (_isCut)
                throw system_error(asio::error::operation_aborted);
            // One timeout in a round is enough for another round. If every place failed outright,
            // more patience wouldn't help.
            isWorthAnotherTry |= error == boost::beast::error::timeout;
        }
        if (!isWorthAnotherTry)
            throw system_error(error);
    }
}

asio::awaitable<void> Wire::OpenAsync(SecureStream& stream)
{
    co_await OpenAsync(stream.next_layer());

    Step = "Securing the connection";
    // Must be set before the handshake, and is called only under a verify mode that checks the
    // peer.
    stream.set_verify_callback(asio::ssl::host_name_verification(_address.Host));
    // A server with several names needs to know which certificate to show.
    if (!SSL_set_tlsext_host_name(stream.native_handle(), _address.Host.c_str()))
        throw system_error(asio::error::invalid_argument);
    co_await stream.async_handshake(asio::ssl::stream_base::client, asio::use_awaitable);
}

bool Wire::Cut(PlainStream& stream)
{
    if (std::exchange(_isCut, true))
        return false;
    _deadline.cancel();
    _lookUp.cancel();
    stream.close();
    return true;
}

std::string Wire::Late() const
{
    return std::string(Step) + " took too long";
}

// The error must not be null. The text of a system_error is taken from its code, so that clause
// has to come before the one for std::exception, its base.
std::string Wire::Failure(std::exception_ptr error) const
{
    std::string reason;
    try
    {
        std::rethrow_exception(error);
    }
    catch (const system_error& failure)
    {
        reason = failure.code().message();
    }
    catch (const std::exception& failure)
    {
        reason = failure.what();
    }
    return std::string(Step) + " failed: " + reason;
}

std::string StatusText(boost::beast::http::status status)
{
    return std::to_string(static_cast<unsigned>(status)) + " " +
           std::string(boost::beast::http::obsolete_reason(status));
}

bool AreValid(const HttpHeaders& headers)
{
    // Takes an unsigned char because bytes above 127, as in UTF-8 text, may be negative as a char
    // and would then count as control characters. A line break in a value is refused, since it
    // would start another header; a tab is allowed.
    const auto isControl = [](unsigned char c) { return (c < ' ' && c != '\t') || c == 127; };
    return std::none_of(headers.begin(), headers.end(),
                        [&](const auto& header)
                        {
                            const auto& [name, value] = header;
                            return name.empty() || std::any_of(name.begin(), name.end(), isControl) ||
                                   name.find_first_of(" :\t") != std::string::npos ||
                                   std::any_of(value.begin(), value.end(), isControl);
                        });
}

} // namespace Engine::Detail
