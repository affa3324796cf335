#include "engine/net/Network.h"

#include "engine/base/Worker.h"
#include "engine/net/NetworkThread.h"

#include <boost/asio/buffer.hpp>
#include <boost/asio/executor_work_guard.hpp>

#include <utility>

namespace Engine
{

namespace ssl = boost::asio::ssl;

Detail::NetworkThread::NetworkThread(Worker& worker, NetworkSettings settings)
    : _worker(worker)
    , _settings(std::move(settings))
    , _tls(ssl::context::tls_client)
    , _io(1)
{
    _tls.set_options(ssl::context::default_workarounds | ssl::context::no_tlsv1 | ssl::context::no_tlsv1_1);
    _tls.set_verify_mode(ssl::verify_peer);
    if (_settings.TrustedCertificates.empty())
        _tls.set_default_verify_paths();
    else
        _tls.add_certificate_authority(boost::asio::buffer(_settings.TrustedCertificates));

    _thread = std::thread(
        [this]
        {
            const auto work = boost::asio::make_work_guard(_io);
            _io.run();
        });
}

Detail::NetworkThread::~NetworkThread()
{
    _io.stop();
    _thread.join();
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
