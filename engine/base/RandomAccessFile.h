#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string_view>

namespace Engine
{

// A file that stays open and is read and changed in places. Every failure is an error that names the file.
class RandomAccessFile
{
public:
    // Makes the file when it is missing.
    explicit RandomAccessFile(std::filesystem::path path);
    ~RandomAccessFile();
    RandomAccessFile(const RandomAccessFile&) = delete;
    RandomAccessFile& operator=(const RandomAccessFile&) = delete;

    std::int64_t Size() const;
    // Answers how many bytes there were; fewer than asked for only at the end.
    std::size_t Read(std::int64_t position, std::span<char> bytes) const;
    // All of it or nothing.
    void Append(std::string_view bytes);
    void Write(std::int64_t position, std::string_view bytes);
    // What was written is safe from a power cut.
    void Flush();

private:
    [[noreturn]] void Fail(const char* problem) const;

    std::filesystem::path _path;
    int _file;
};

} // namespace Engine
