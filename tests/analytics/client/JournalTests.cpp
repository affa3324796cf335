#include "analytics/client/SessionManager.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>
#include <string>
#include <vector>

namespace Vorsk::Dorvik::Client
{

using testing::ElementsAre;
using testing::IsEmpty;

class Journal : public testing::TestWithParam<bool>
{
protected:
    DataChunkFactory Chunks() const
    {
        return GetParam() ? MemoryMappedDataChunks(Folder / "") : FileStreamDataChunks(Folder / "");
    }

    std::set<std::string> Files() const
    {
        std::set<std::string> names;
        for (const auto& file : std::filesystem::directory_iterator(Folder / ""))
            names.insert(file.path().filename());
        return names;
    }

    Engine::TemporaryFolder Folder;
};
INSTANTIATE_TEST_SUITE_P(BothKinds, Journal, testing::Bool());

TEST_P(Journal, ReadsLinesAgainUntilTheyAreCommitted)
{
    const std::string longLine(10'000, 'x');
    {
        const auto chunk = Chunks()({7, 0});
        for (const std::string& line : {std::string("one"), longLine, std::string("drei – 3")})
            EXPECT_TRUE(chunk->Write(line));
        EXPECT_THAT(chunk->Read(2)->Entries, ElementsAre("one", longLine));
        const auto lines = chunk->Read(2);
        EXPECT_THAT(lines->Entries, ElementsAre("one", longLine));
        chunk->CommitRead(lines->End);
    }
    const auto nextRun = Chunks()({7, 0});
    const auto rest = nextRun->Read(10);
    EXPECT_THAT(rest->Entries, ElementsAre("drei – 3"));
    nextRun->CommitRead(rest->End);
    EXPECT_FALSE(nextRun->Read(10));
    nextRun->Delete();
    EXPECT_THAT(Files(), IsEmpty());
}

TEST_P(Journal, GoesOnInTheNextChunkWhenOneIsFull)
{
    const DataChunkFactory chunks = Chunks();
    SessionStorage storage(chunks, {5});
    for (int i = 0; i < 2'203; ++i)
        EXPECT_TRUE(storage.Write(std::string(118, 'a')));
    EXPECT_EQ(storage.ToDeferredSession().WriteChunk, 1);
    EXPECT_EQ(std::filesystem::file_size(Folder / "5-0.dorvik"), GetParam() ? 262'144 : 2'202 * 119);
    EXPECT_FALSE(storage.Write(std::string(IDataChunk::MaxChunkSize, 'a')));
    EXPECT_TRUE(storage.Write("last"));

    std::size_t count = 0;
    for (;;)
    {
        const std::vector<std::string> lines = storage.Read(100);
        if (lines.empty())
            break;
        count += lines.size();
        storage.Commit();
    }
    EXPECT_EQ(count, 2'204);
    EXPECT_TRUE(storage.EndOfData());
    EXPECT_FALSE(Files().contains("5-0.dorvik"));
}

class CutOffJournal : public Journal
{
};
INSTANTIATE_TEST_SUITE_P(Files, CutOffJournal, testing::Values(false));

TEST_P(CutOffJournal, PassesOverALineThatWasNeverFinished)
{
    Engine::WriteFileSafely(Folder / "5-0.dorvik", "one\ntw");
    const DataChunkFactory chunks = Chunks();
    SessionStorage storage(chunks, {5});
    storage.Write("three");
    EXPECT_THAT(storage.Read(10), ElementsAre("one", "tw", "three"));
}

TEST_P(CutOffJournal, ForgetsThePositionOfAnOlderChunkOfItsName)
{
    Engine::WriteFileSafely(Folder / "0-0.dorvik.tx", std::string("\x03\0\0\0", 4));
    for (const char* line : {"one", "two"})
        Chunks()({0, 0})->Write(line);
    EXPECT_THAT(Chunks()({0, 0})->Read(10)->Entries, ElementsAre("one", "two"));
}

TEST_P(Journal, FindsEarlierSessions)
{
    const DataChunkFactory chunks = Chunks();
    for (const DataChunkId id : {DataChunkId{5, 0}, {5, 1}, {0, 2}, {9, 0}})
        chunks(id)->Write(id.DataFilename());
    Engine::WriteFileSafely(Folder / "stray.dorvik", "no journal");

    SessionManager sessions(chunks, Folder / "");
    EXPECT_THROW(sessions.Start(0), Engine::InvalidOperationError);
    sessions.Start(5);
    EXPECT_THAT(sessions.Read(10).Entries, ElementsAre("5-0.dorvik"));
    EXPECT_THAT(sessions.ReadUnknownUser(10).Entries, ElementsAre("0-2.dorvik"));
    EXPECT_THAT(sessions.ReadSecondary(10).Entries, ElementsAre("9-0.dorvik"));

    sessions.NewSession(12);
    EXPECT_THAT(sessions.Read(10).Entries, IsEmpty());
    auto nine = sessions.ReadSecondary(10);
    nine.Commit();
    EXPECT_THAT(sessions.ReadSecondary(10).Entries, IsEmpty());
    EXPECT_THAT(sessions.ReadSecondary(10).Entries, ElementsAre("5-0.dorvik"));
}

TEST_P(Journal, GoesPastASessionWithAGap)
{
    const DataChunkFactory chunks = Chunks();
    for (const DataChunkId id : {DataChunkId{5, 0}, {5, 2}})
        chunks(id)->Write("line");
    SessionManager sessions(chunks, Folder / "");
    sessions.Start(1);
    sessions.Write("now");
    sessions.NewSession(2);
    std::vector<std::string> seen;
    for (int i = 0; i < 5; ++i)
    {
        auto reading = sessions.ReadSecondary(10);
        seen.insert(seen.end(), reading.Entries.begin(), reading.Entries.end());
        if (!reading.Entries.empty())
            reading.Commit();
    }
    EXPECT_THAT(seen, ElementsAre("line", "now"));
}

TEST_P(Journal, KeepsNoMoreThanItMay)
{
    SessionManager sessions(Chunks(), Folder / "");
    sessions.Start(1);
    const std::string line(60'000, 'x');
    for (int session = 2; session < 30; ++session)
    {
        for (int i = 0; i < 10; ++i)
            EXPECT_TRUE(sessions.Write(line));
        sessions.NewSession(session);
    }
    for (int i = 0; i < 200; ++i)
        EXPECT_TRUE(sessions.Write(line));
    std::uintmax_t size = 0;
    for (const auto& file : std::filesystem::directory_iterator(Folder / ""))
        size += file.file_size();
    EXPECT_LE(size, SessionManager::MaxSize + (1 << 20));
    EXPECT_THAT(sessions.Read(1).Entries, ElementsAre(line));
}

} // namespace Vorsk::Dorvik::Client
