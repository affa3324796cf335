#include "core/Crc32.h"

#include <gtest/gtest.h>

namespace
{

using Vorsk::Core::Crc32::ComputeChecksum;

TEST(Crc32, IsTheStandardChecksum)
{
    static_assert(ComputeChecksum("") == 0);
    static_assert(ComputeChecksum("123456789") == 0xCBF43926);
    EXPECT_EQ(ComputeChecksum("generic_click"), 3553262130);
    EXPECT_EQ(ComputeChecksum("\xC3\xA9"), 0x0E048D3Eu) << "bytes above 127";
}

} // namespace
