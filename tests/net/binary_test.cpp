/*
 * Pins the byte layout that Writer produces and Reader takes back, and the FormatException with
 * which Reader answers bytes that don't fit it.
 */
#include "engine/net/binary.h"

#include <gtest/gtest.h>

#include "engine/core/encoding.h"
#include "engine/core/exception.h"

using namespace engine;
using namespace engine::net;

TEST(Binary, PutsTheHighestByteFirstAndReadsItBack)
{
    Writer writer;
    writer.Int16(-2);
    writer.Int32(0x01020304);
    writer.Int64(-1);
    writer.Float(1.5f);
    // The length before the text counts bytes, not characters: this one character takes three in
    // UTF-8, hence 00000003 and then e7a9ba.
    writer.String("空");
    EXPECT_EQ(ToHex(writer.Written()),
              "fffe"
              "01020304"
              "ffffffffffffffff"
              "3fc00000"
              "00000003e7a9ba");

    Reader reader(writer.Written());
    EXPECT_EQ(reader.Int16(), -2);
    EXPECT_EQ(reader.Int32(), 0x01020304);
    EXPECT_EQ(reader.Int64(), -1);
    EXPECT_EQ(reader.Float(), 1.5f);
    EXPECT_EQ(reader.String(), "空");
    EXPECT_NO_THROW(reader.End());
    EXPECT_THROW(reader.Byte(), FormatException);
}

TEST(Binary, RefusesLengthsThatTheBytesDoNotHold)
{
    // In turn: a length of 2 with one byte behind it, a length of -1, bytes still unread at End,
    // and a Bool that is neither 0 nor 1.
    const Bytes tooLong{0, 0, 0, 2, 'a'}, negative{0xff, 0xff, 0xff, 0xff, 'a'}, left{0, 0, 0, 0, 'a'}, noBool{2};
    EXPECT_THROW(Reader(tooLong).String(), FormatException);
    EXPECT_THROW(Reader(negative).String(), FormatException);
    EXPECT_THROW(Reader(left).End(), FormatException);
    EXPECT_THROW(Reader(noBool).Bool(), FormatException);
}
