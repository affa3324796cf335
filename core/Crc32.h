#pragma once

#include <array>
#include <cstdint>
#include <string_view>

// The CRC-32 of IEEE 802.3. It makes ids of names, also at compile time.
namespace Vorsk::Core::Crc32
{

inline constexpr std::array<std::uint32_t, 256> Table = []
{
    std::array<std::uint32_t, 256> table{};
    for (std::uint32_t byte = 0; byte < table.size(); ++byte)
    {
        std::uint32_t entry = byte;
        for (int bit = 0; bit < 8; ++bit)
            entry = (entry >> 1) ^ (entry & 1 ? 0xEDB88320 : 0);
        table[byte] = entry;
    }
    return table;
}();

constexpr std::uint32_t ComputeChecksum(std::string_view bytes)
{
    std::uint32_t checksum = 0xFFFFFFFF;
    for (const char byte : bytes)
        checksum = Table[(checksum ^ static_cast<unsigned char>(byte)) & 0xFF] ^ (checksum >> 8);
    return ~checksum;
}

} // namespace Vorsk::Core::Crc32
