#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace Vorsk::Tests
{

// Takes analytics events as the real one does, one connection at a time.
class IngestionServer
{
public:
    explicit IngestionServer(bool isSecure = false);
    ~IngestionServer();

    std::string Url() const;
    // Of a secure one: what its clients have to trust.
    std::string Certificate() const;

    // What the log configuration is; its "version" is part of every answer.
    std::string Configuration = R"({"version":1,"minPriority":0,"ratePerSecond":25})";

    enum class Mood
    {
        Fine,
        Refusing,     // 500, and nothing is kept
        CutBefore,    // the connection breaks, and nothing is kept
        CutAfterwards // the connection breaks, but the events are kept
    };
    // Asked at every batch, on the server's thread.
    std::function<Mood()> NextMood = [] { return Mood::Fine; };

    // All events in the order of their arrival, each as its text.
    std::vector<std::string> Events() const;
    // The bodies as they came.
    std::vector<std::string> Batches() const;

private:
    struct Implementation;
    std::unique_ptr<Implementation> _implementation;
};

} // namespace Vorsk::Tests
