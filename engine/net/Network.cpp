#include "engine/net/Network.h"

#include "engine/base/Worker.h"
#include "engine/net/NetworkThread.h"

#include <boost/asio/buffer.hpp>
#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/use_awaitable.hpp>

#include <mutex>
#include <utility>

namespace Engine
{

namespace asio = boost::asio;
namespace ssl = asio::ssl;
using asio::ip::tcp;

// How a look-up that has outlived the network finds out.
struct Detail::NetworkThread::LookUps
{
    std::mutex Mutex;
    asio::io_context* Io;
};

namespace
{

// Reading the device's certificates takes longer than a frame.
std::shared_ptr<ssl::context> MakeTls(const std::string& trustedCertificates)
{
    auto tls = std::make_shared<ssl::context>(ssl::context::tls_client);
    tls->set_options(ssl::context::default_workarounds | ssl::context::no_tlsv1 | ssl::context::no_tlsv1_1);
    tls->set_verify_mode(ssl::verify_peer);
    if (trustedCertificates.empty())
        tls->set_default_verify_paths();
    else
        tls->add_certificate_authority(boost::asio::buffer(trustedCertificates));
    return tls;
}

} // namespace

Detail::NetworkThread::NetworkThread(Worker& worker, NetworkSettings settings)
    : _worker(worker)
    , _settings(std::move(settings))
    , _tls(std::async(std::launch::async, MakeTls, _settings.TrustedCertificates))
    , _io(1)
    , _lookUps(std::make_shared<LookUps>())
{
    _lookUps->Io = &_io;
    _thread = std::thread(
        [this]
        {
            const auto work = boost::asio::make_work_guard(_io);
            _io.run();
        });
}

Detail::NetworkThread::~NetworkThread()
{
    {
        const std::lock_guard lock(_lookUps->Mutex);
        _lookUps->Io = nullptr;
    }
    _io.stop();
    _thread.join();
}

asio::awaitable<std::vector<tcp::endpoint>>
Detail::NetworkThread::LookUpAsync(std::string host, std::string port, asio::steady_timer& wait)
{
    struct Answer
    {
        asio::steady_timer& Wait;
        std::vector<tcp::endpoint> Places = {};
        boost::system::error_code Error = asio::error::operation_aborted;
    };
    const auto answer = std::make_shared<Answer>(Answer{wait});
    wait.expires_at(std::chrono::steady_clock::time_point::max());

    std::thread(
        [lookUps = _lookUps, known = std::weak_ptr(answer), lookUp = _settings.LookUp, host, port]
        {
            std::vector<tcp::endpoint> places;
            boost::system::error_code error;
            asio::io_context io;
            tcp::resolver resolver(io);
            for (const std::string& name : lookUp ? lookUp(host) : std::vector{host})
                for (const auto& found : resolver.resolve(name, port, error))
                    places.push_back(found.endpoint());
            const std::lock_guard lock(lookUps->Mutex);
            if (!lookUps->Io)
                return;
            asio::post(*lookUps->Io,
                       [known, places = std::move(places), error]() mutable
                       {
                           const auto answer = known.lock();
                           if (!answer)
                               return;
                           answer->Error = places.empty() ? error : boost::system::error_code();
                           answer->Places = std::move(places);
                           answer->Wait.cancel();
                       });
        })
        .detach();

    boost::system::error_code ignored;
    co_await wait.async_wait(asio::redirect_error(asio::use_awaitable, ignored));
    if (answer->Error)
        throw boost::system::system_error(answer->Error);
    co_return std::move(answer->Places);
}

void Detail::NetworkThread::Tell(std::function<void()> result)
{
    _worker.Post(std::move(result));
}

Network::Network(Worker& worker, NetworkSettings settings)
    : _thread(std::make_unique<Detail::NetworkThread>(worker, std::move(settings)))
{
}

Network::~Network() = default;

} // namespace Engine
