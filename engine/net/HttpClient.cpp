/*
 * Sends HTTP requests with Boost.Asio and Beast, both for tasks and for threads that block.
 * Prepare checks the request and builds an Exchange, and Start posts it to the network thread,
 * where a coroutine connects, writes and reads. Answer, error, deadline and cancellation all meet
 * in Exchange::End, which hands the response to a receiver. For SendAsync the receiver completes a
 * Completion by way of NetworkThread::Tell; for BackgroundHttpClient::Send it fulfils a promise on
 * which the calling thread waits.
 */
#include "engine/net/HttpClient.h"

#include "engine/base/Completion.h"
#include "engine/net/BackgroundHttpClient.h"
#include "engine/net/NetworkThread.h"
#include "engine/net/Wire.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

#include <algorithm>
#include <future>
#include <memory>
#include <mutex>
#include <optional>
#include <variant>

namespace Engine
{

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;

namespace
{

// Called on the network thread.
using Receiver = std::function<void(HttpResponse)>;

HttpResponse Failed(std::string error)
{
    HttpResponse response;
    response.Error = std::move(error);
    return response;
}

// One request and its answer, on the network thread. It ends once: with the answer, an error or its
// cancellation.
class Exchange : public std::enable_shared_from_this<Exchange>
{
public:
    using Stream = std::variant<Detail::PlainStream, Detail::SecureStream>;

    // The address moves into _wire, and the choice of stream reads it from there, so _wire must
    // stay declared before _stream.
    Exchange(Detail::NetworkThread& network, Detail::Address address, Receiver receive)
        : _network(network)
        , _wire(network, std::move(address))
        , _stream(_wire.To().IsSecure ? Stream(std::in_place_index<1>, network.Io(), network.Tls())
                                      : Stream(std::in_place_index<0>, network.Io()))
        , _receive(std::move(receive))
    {
    }

    void Start(HttpRequest request)
    {
        // Set before the coroutine is spawned, so the deadline is in place before the connection
        // opens.
        _wire.SetDeadline(request.Timeout,
                          [self = shared_from_this()] { self->End(Failed(self->_wire.Late())); });
        std::visit(
            [&](auto& stream)
            {
                // The coroutine works on a reference into _stream; the shared pointer passed along
                // keeps the Exchange, and so the stream, alive. An exception from any of its steps
                // arrives in the handler below.
                asio::co_spawn(_network.Io(), RunAsync(shared_from_this(), stream, std::move(request)),
                               [self = shared_from_this()](std::exception_ptr error)
                               {
                                   if (error)
                                       self->End(Failed(self->_wire.Failure(error)));
                               });
            },
            _stream);
    }

    void End(HttpResponse response)
    {
        // Several ends can compete, as when a deadline passes while a read is pending. Only the
        // one for which Cut answers true may go on, since the promise behind Send throws when it
        // is set twice.
        if (!std::visit([&](auto& stream) { return _wire.Cut(beast::get_lowest_layer(stream)); }, _stream))
            return;
        _receive(std::move(response));
    }

    void Cancel()
    {
        // Posted so that other threads may call Cancel while End still runs on the network thread.
        asio::post(_network.Io(), [self = shared_from_this()] { self->End(Failed("Cancelled")); });
    }

private:
    // Static, with the owner as a parameter: a coroutine copies its parameters into its frame,
    // while a bare this would keep nothing alive.
    template <class S>
    static asio::awaitable<void> RunAsync(std::shared_ptr<Exchange> self, S& stream, HttpRequest given)
    {
        Detail::Wire& wire = self->_wire;
        const auto verb = given.Method == HttpMethod::Post ? http::verb::post : http::verb::get;
        // Beast writes HTTP/1.1 as 11.
        http::request<http::string_body> request(verb, wire.To().Target, 11, std::move(given.Body));
        request.set(http::field::host, wire.To().HostAndPort);
        // insert keeps repeated names as separate fields, while the set below replaces a
        // Content-Type given among the headers.
        for (const auto& [name, value] : given.Headers)
            request.insert(name, value);
        if (!given.ContentType.empty())
            request.set(http::field::content_type, given.ContentType);
        // Each exchange has a stream of its own and sends one request, so the server is told not
        // to keep the connection.
        request.keep_alive(false);
        // Derives the Content-Length from the body, so it must follow any change to the body.
        request.prepare_payload();

        co_await wire.OpenAsync(stream);

        wire.Step = "Sending";
        co_await http::async_write(stream, request, asio::use_awaitable);

        wire.Step = "Receiving the answer";
        // Outlives the loop, since a read may already have taken in bytes of the next message.
        beast::flat_buffer buffer;
        std::optional<http::response_parser<http::string_body>> parser;
        do // a server may say first that it is still at work
        {
            // A parser reads one message only, so each turn needs a new one with its limit set
            // again. A 103 followed by a 200 takes two turns.
            parser.emplace();
            parser->body_limit(self->_network.Settings().MaxReceivedSize);
            co_await http::async_read(stream, buffer, *parser, asio::use_awaitable);
        } while (http::to_status_class(parser->get().result_int()) == http::status_class::informational);

        auto answer = parser->release();
        HttpResponse response;
        response.Status = static_cast<int>(answer.result_int());
        for (const auto& field : answer)
            response.Headers.emplace_back(field.name_string(), field.value());
        response.Body = std::move(answer.body());
        // An answer such as 404 sets Error but keeps its status, headers and body.
        if (http::to_status_class(answer.result_int()) != http::status_class::successful)
            response.Error = Detail::StatusText(answer.result());
        self->End(std::move(response));
    }

    Detail::NetworkThread& _network;
    Detail::Wire _wire;
    Stream _stream;
    Receiver _receive;
};

// Cancels the exchange when the task that waits for it goes. The exchange is gone when its network is.
struct Cancellation
{
    std::weak_ptr<Exchange> Running;

    // Runs on a normal return as well; the lock then fails if the exchange has already gone.
    ~Cancellation()
    {
        if (const auto exchange = Running.lock())
            exchange->Cancel();
    }
};

// The exchange of a request, not started yet, or why there can be none.
std::variant<std::shared_ptr<Exchange>, HttpResponse> Prepare(Detail::NetworkThread& network,
                                                              const HttpRequest& request, Receiver receive)
{
    std::optional<Detail::Address> address = Detail::ParseAddress(request.Url);
    if (!address)
        return Failed("The address is not valid");
    // The content type is checked like the other headers, since RunAsync sends it as one.
    if (!Detail::AreValid(request.Headers) || !Detail::AreValid({{"Content-Type", request.ContentType}}))
        return Failed("A header is not valid");
    return std::make_shared<Exchange>(network, std::move(*address), std::move(receive));
}

// Moves the request into the posted function, so callers must have finished with it;
// Exchange::Start then runs on the network thread.
void Start(Detail::NetworkThread& network, std::shared_ptr<Exchange> exchange, HttpRequest request)
{
    asio::post(network.Io(), [exchange = std::move(exchange), request = std::move(request)]() mutable
               { exchange->Start(std::move(request)); });
}

} // namespace

const std::string* HttpResponse::Header(std::string_view name) const
{
    // Header names ignore case, and the first match wins. The pointer refers into Headers and
    // lasts only while that list is unchanged.
    const auto found = std::find_if(Headers.begin(), Headers.end(),
                                    [&](const auto& header) {
                                        return beast::iequals(header.first, {name.data(), name.size()});
                                    });
    return found == Headers.end() ? nullptr : &found->second;
}

HttpClient::HttpClient(Network& network)
    : _network(network)
{
}

Task<HttpResponse> HttpClient::SendAsync(HttpRequest request)
{
    Detail::NetworkThread& network = *_network._thread;
    // Owned by this task's frame alone. The receiver holds it weakly, so an answer that arrives
    // after the task was destroyed is dropped.
    const auto answered = std::make_shared<Completion<HttpResponse>>();
    const auto receive = [&network, awaited = std::weak_ptr(answered)](HttpResponse response)
    {
        network.Tell(
            [awaited, response = std::move(response)]() mutable
            {
                if (const auto completion = awaited.lock())
                    completion->Complete(std::move(response));
            });
    };
    auto exchange = Prepare(network, request, receive);
    if (auto* failure = std::get_if<HttpResponse>(&exchange))
        co_return std::move(*failure);
    // Lives in the coroutine frame, so destroying the suspended task cancels the request. It must
    // be made before the next line moves the exchange away.
    const Cancellation cancellation{std::get<0>(exchange)};
    Start(network, std::get<0>(std::move(exchange)), std::move(request));
    co_return co_await *answered;
}

struct BackgroundHttpClient::Running
{
    // Guards the two members below, which Send and Close use from different threads.
    std::mutex Mutex;
    bool IsClosed = false;
    std::weak_ptr<Exchange> Current;
};

BackgroundHttpClient::BackgroundHttpClient(Network& network)
    : _network(network)
    , _running(std::make_unique<Running>())
{
}

// Defined here because unique_ptr needs the complete Running to delete it.
BackgroundHttpClient::~BackgroundHttpClient() = default;

HttpResponse BackgroundHttpClient::Send(HttpRequest request)
{
    Detail::NetworkThread& network = *_network._thread;
    // Shared because a std::function must be copyable and a promise is not.
    const auto answer = std::make_shared<std::promise<HttpResponse>>();
    auto exchange = Prepare(network, request,
                            [answer](HttpResponse response) { answer->set_value(std::move(response)); });
    if (auto* failure = std::get_if<HttpResponse>(&exchange))
        return std::move(*failure);
    {
        // The check and the entry in Current share one lock, so Close either finds this exchange
        // or makes Send refuse.
        const std::lock_guard lock(_running->Mutex);
        if (_running->IsClosed)
            return Failed("The client is closed");
        _running->Current = std::get<0>(exchange);
    }
    Start(network, std::get<0>(std::move(exchange)), std::move(request));
    // Blocks until the receiver has run on the network thread, so calling Send on that thread
    // would wait forever.
    return answer->get_future().get();
}

void BackgroundHttpClient::Close()
{
    const std::lock_guard lock(_running->Mutex);
    _running->IsClosed = true;
    // Nothing to cancel when no request was sent or the last exchange is gone.
    if (const auto exchange = _running->Current.lock())
        exchange->Cancel();
}

} // namespace Engine
