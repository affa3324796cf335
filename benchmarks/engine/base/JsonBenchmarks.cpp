/*
 * Times a whole round trip through JSON: a record of five equal entries is written to text and
 * read back into a new record. The entries mix large integers, a float, text, an empty optional
 * and a map.
 */
#include "engine/base/Json.h"
#include "engine/base/OrderedMap.h"

#include <benchmark/benchmark.h>

namespace
{

struct Entry
{
    std::int64_t userId = 1'234'567'890'123;
    std::int64_t score = 42;
    std::int64_t finishedTs = 1'709'209'800'500;
    bool active = true;
    float share = 0.1f;
    std::string name = "Player with a name";
    std::optional<std::string> country;
    Engine::OrderedMap<int, int> items = {{4, 250}, {1, 5}};
};
// The JSON code learns of the fields through this list, so a new field belongs here too.
BOOST_DESCRIBE_STRUCT(Entry, (), (userId, score, finishedTs, active, share, name, country, items))

// Fifty values in all.
struct Record
{
    Entry a, b, c, d, e;
};
BOOST_DESCRIBE_STRUCT(Record, (), (a, b, c, d, e))

void WriteAndReadARecord(benchmark::State& state)
{
    const Record record;
    for (auto _ : state)
        benchmark::DoNotOptimize(Engine::FromJson<Record>(Engine::ToJson(record)));
}
BENCHMARK(WriteAndReadARecord)->Unit(benchmark::kMicrosecond);

} // namespace
