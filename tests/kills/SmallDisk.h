#pragma once

#include <cstdint>
#include <filesystem>

// A disk that can be full. The program must be linked with --wrap=write; then files in the folder get no more
// room than the disk has, in blocks as real disks give it.
class SmallDisk
{
public:
    explicit SmallDisk(std::filesystem::path folder);

    // What is on it stays, and nothing more fits, until there is room again.
    static void Fill();
    static void MakeRoom();
};
