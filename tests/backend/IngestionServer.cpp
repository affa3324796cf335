/*
 * Runs a small HTTP or HTTPS server on the loopback interface with a thread of its own, which
 * takes a connection, answers one request on it and closes it. Serve passes the socket to Answer,
 * directly or through the TLS stream of AnswerSecurely, and Answer hands batches of events to
 * Keep. Keep fills the two lists under Mutex, and the accessors copy them under the same lock, so
 * a test can look while the thread works.
 */
#include "tests/backend/IngestionServer.h"

#include "tests/backend/Certificate.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/json.hpp>

#include <optional>
#include <thread>

namespace Vorsk::Tests
{

namespace http = boost::beast::http;
using boost::asio::ip::tcp;

struct IngestionServer::Implementation
{
    // Port 0 lets the system pick a free port, which is then read back from the acceptor, so
    // several servers can run side by side.
    Implementation(IngestionServer& owner, bool isSecure)
        : Owner(owner)
        , Known(isSecure ? std::optional(MakeCertificate("localhost")) : std::nullopt)
        , Acceptor(Io, tcp::endpoint(boost::asio::ip::address_v4::loopback(), 0))
        , Port(Acceptor.local_endpoint().port())
        , Thread([this] { Serve(); })
    {
    }

    ~Implementation()
    {
        // The flag has to be set before the connection that wakes the blocking accept; the other
        // way round, Serve could take it for a client and then wait again. The join keeps the
        // members alive until the thread is done.
        IsEnding = true;
        boost::system::error_code ignored;
        tcp::socket(Io).connect({boost::asio::ip::address_v4::loopback(), Port}, ignored);
        Thread.join();
    }

    void Serve()
    {
        while (!IsEnding)
        {
            try
            {
                tcp::socket socket(Io);
                Acceptor.accept(socket);
                if (!IsEnding && Known)
                    AnswerSecurely(std::move(socket));
                else if (!IsEnding)
                    Answer(socket);
            }
            catch (const std::exception&)
            {
                // A client that was killed.
            }
        }
    }

    void AnswerSecurely(tcp::socket socket)
    {
        boost::asio::ssl::context tls(boost::asio::ssl::context::tls_server);
        tls.use_certificate_chain(boost::asio::buffer(Known->Text));
        tls.use_private_key(boost::asio::buffer(Known->Key), boost::asio::ssl::context::pem);
        boost::asio::ssl::stream<tcp::socket> stream(std::move(socket), tls);
        stream.handshake(boost::asio::ssl::stream_base::server);
        Answer(stream);
        boost::system::error_code ignored;
        stream.shutdown(ignored);
    }

    template <class Stream>
    void Answer(Stream& socket)
    {
        boost::beast::flat_buffer buffer;
        http::request<http::string_body> request;
        http::read(socket, buffer, request);
        http::response<http::string_body> response(http::status::ok, 11);
        if (request[http::field::authorization] != "Bearer token")
            response.result(http::status::unauthorized);
        else if (request.target() == "/configuration")
            response.body() = Owner.Configuration;
        else if (request.target() == "/ingestion")
        {
            const Mood mood = Owner.NextMood();
            if (mood == Mood::CutBefore)
                return;
            if (mood == Mood::Refusing)
                response.result(http::status::internal_server_error);
            else
                response.body() = Keep(request.body());
            // By now Keep has stored the batch, so a client that sends it again makes its events
            // appear twice.
            if (mood == Mood::CutAfterwards)
                return;
        }
        else
            response.result(http::status::not_found);
        response.keep_alive(false);
        response.prepare_payload();
        http::write(socket, response);
    }

    std::string Keep(const std::string& body)
    {
        // Parsing comes before the lock and the lists, so a malformed body throws and leaves
        // nothing behind. The body [{"a":1},{"b":2}] adds one batch and two events and, with the
        // default configuration, is answered with published 2 and config 1.
        const boost::json::array events = boost::json::parse(body).as_array();
        const std::lock_guard lock(Mutex);
        Batches.push_back(body);
        for (const boost::json::value& event : events)
            Events.push_back(boost::json::serialize(event));
        const auto version = boost::json::parse(Owner.Configuration).at("version");
        return boost::json::serialize(boost::json::object{{"published", events.size()}, {"config", version}});
    }

    IngestionServer& Owner;
    std::optional<Tests::Certificate> Known; // only of a secure one
    boost::asio::io_context Io;
    tcp::acceptor Acceptor;
    std::uint16_t Port;
    std::atomic<bool> IsEnding = false;
    std::mutex Mutex;
    std::vector<std::string> Events;
    std::vector<std::string> Batches;
    // Declared last because members are initialised in this order: Serve must find the acceptor,
    // the flag and the lists ready.
    std::thread Thread;
};

IngestionServer::IngestionServer(bool isSecure)
    : _implementation(std::make_unique<Implementation>(*this, isSecure))
{
}

IngestionServer::~IngestionServer() = default;

std::string IngestionServer::Url() const
{
    // The secure address uses the name for which the certificate was made, or clients that check
    // the host would refuse it.
    return (_implementation->Known ? "https://localhost:" : "http://127.0.0.1:") +
           std::to_string(_implementation->Port);
}

std::string IngestionServer::Certificate() const
{
    // Throws std::bad_optional_access on a plain server.
    return _implementation->Known.value().Text;
}

std::vector<std::string> IngestionServer::Events() const
{
    const std::lock_guard lock(_implementation->Mutex);
    return _implementation->Events;
}

std::vector<std::string> IngestionServer::Batches() const
{
    const std::lock_guard lock(_implementation->Mutex);
    return _implementation->Batches;
}

} // namespace Vorsk::Tests
