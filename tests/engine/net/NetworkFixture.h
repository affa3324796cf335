/*
 * Sets up a TLS game server and a network that trusts its certificate, and lets a test wait by
 * delivering to the main worker until a condition holds.
 */
#pragma once

#include "ResultOf.h"
#include "engine/base/Task.h"
#include "engine/base/Worker.h"
#include "engine/net/Network.h"
#include "tests/backend/GameServer.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

namespace Engine
{

using namespace std::chrono_literals;
using Vorsk::Tests::Fault;
using Vorsk::Tests::GameServer;
using Vorsk::Tests::PlayUntil;

struct NetworkTest : testing::Test
{
    static NetworkSettings SettingsFor(const GameServer& server)
    {
        return {.TrustedCertificates = server.Certificate(),
                .MaxReceivedSize = 10000,
                .CloseTimeout = 200ms,
                .SilenceTimeout = 2s};
    }

    bool PlayUntil(const std::function<bool()>& condition)
    {
        return Vorsk::Tests::PlayUntil([this] { Main.Deliver(); }, condition);
    }

    // The result of a task that the network completes.
    template <class T>
    T Finish(Task<T> task)
    {
        // When PlayUntil gives up, this throws, so the result of an unfinished task is never asked
        // for.
        if (!PlayUntil([&] { return task.IsDone(); }))
            throw std::runtime_error("The task doesn't end");
        return ResultOf(std::move(task));
    }

    // The order matters: Net is built from the server's certificate and Main, and is destroyed
    // before both.
    GameServer Server{GameServer::Security::Tls};
    Worker Main;
    Network Net{Main, SettingsFor(Server)};
};

} // namespace Engine
