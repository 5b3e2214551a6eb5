/*
 * These tests check how the framework reads its surroundings: tables, the command line,
 * environment variables, the file system and the cipher settings. Command line and environment are
 * shared by the whole process, so a test that changes them puts them back before it ends. For each
 * helper the tests separate what gives a default or an empty text from what throws.
 */
#include <gtest/gtest.h>

#include "engine/core/exception.h"
#include "engine/core/process.h"
#include "framework/core/command_line_args.h"
#include "framework/core/crypto.h"
#include "framework/core/csv.h"
#include "framework/core/environment_variable.h"
#include "framework/core/file_system.h"
#include "tests/support/temporary_folder.h"

using namespace Brindle;

TEST(CSV, ReadsRowsUnderTheirHeaders)
{
    // The empty line and the one of spaces are no rows, which leaves two. A backslash followed by
    // n inside a cell becomes a real line break.
    const CSV csv("a,b\r\n1,x\\ny\n\n  \n3,\n");
    EXPECT_EQ(csv.Count(), 2);
    EXPECT_EQ(csv.GetWord(0, "b"), "x\ny");
    EXPECT_EQ(csv.GetWord(1, "b"), "");
    // An unknown header gives an empty text, whereas a row or column number out of range throws.
    EXPECT_EQ(csv.GetWord(0, "c"), "");
    EXPECT_EQ(csv.GetWord(1, 0), "3");
    EXPECT_THROW(csv.GetWord(2, 0), IndexOutOfRangeException);
    EXPECT_THROW(csv.GetWord(0, 2), IndexOutOfRangeException);

    CSV tabs("", '\t');
    // The last line has one cell under two headers and is refused, but the row read before it
    // stays, as the count shows.
    EXPECT_THROW(tabs.Parse("a\tb\n1\t2\n3"), ArgumentException);
    EXPECT_EQ(tabs.Count(), 1);
    // Another Parse replaces the headers and adds its rows after the old ones, so the new row has
    // number 1. Of two equal headers the later one counts, which gives "6" and not "4".
    tabs.Parse("b\tc\tb\n4\t5\t6");
    EXPECT_EQ(tabs.GetWord(1, "b"), "6");
    EXPECT_FALSE(tabs.HasColumn("a"));

    // Without headers, rows may differ in length and columns cannot be asked for by name.
    const CSV plain("1,2\n3", false);
    EXPECT_EQ(plain.Count(), 2);
    EXPECT_THROW(plain.HasColumn("1"), InvalidOperationException);
}

TEST(CommandLineArgs, FindSwitchesAndTheirValues)
{
    const std::string before = CommandLine();
    SetCommandLine(R"(-first game -batchmode -level 3 -name="a b" c -levels=4 -empty   )");
    // Find ignores case and accepts the beginning of a switch, so "-Batch" meets "-batchmode". The
    // first word of the line is passed over.
    EXPECT_TRUE(CommandLineArgs::Find("-Batch"));
    EXPECT_FALSE(CommandLineArgs::Find("-first"));
    // GetValue wants the exact key: "-level" does not take the value of "-levels", and other case
    // or a mere beginning gives the default. So does a switch followed by nothing but spaces.
    const std::pair<const char*, const char*> cases[] = {{"-level", "3"},    {"-levels", "4"},   {"-name", "a b"},
                                                         {"-empty", "none"}, {"-Level", "none"}, {"-batch", "none"}};
    for (const auto& [key, value] : cases) EXPECT_EQ(CommandLineArgs::GetValue(key, "none"), value) << key;
    SetCommandLine(before);
    // An escaped quote does not end the value, and its backslash stays in the result.
    EXPECT_EQ(CommandLineArgs::ExtractValue(R"("a \"b" c)"), R"(a \"b)");
    EXPECT_THROW(CommandLineArgs::ExtractValue("\"a"), Exception);
}

TEST(EnvironmentVariable, FallsBackOnlyWhereNothingIsSet)
{
    EXPECT_EQ(EnvironmentVariable::Get("SKYVAULT_TEST", "x"), "x");
    // A variable that is set but empty still counts as set, so the fallback is not used.
    SetVariable("SKYVAULT_TEST", "");
    EXPECT_EQ(EnvironmentVariable::Get("SKYVAULT_TEST", "x"), "");
    SetVariable("SKYVAULT_TEST", std::nullopt);
}

TEST(FileSystem, JudgesAndJoinsPaths)
{
    EXPECT_TRUE(FileSystem::HasVolume("C:/x"));
    EXPECT_FALSE(FileSystem::HasVolume("/x"));
    // The result is the name of the nearest folder, not the whole path to it.
    EXPECT_EQ(FileSystem::GetDirectoryName("a/b/c.txt"), "b");
    EXPECT_EQ(FileSystem::GetDirectoryName("c.txt"), "");
    EXPECT_EQ(FileSystem::PathCombine({"a", "b", "c"}), "a/b/c");
    EXPECT_EQ(FileSystem::ToPath("a\\b"), "a/b");
    EXPECT_THROW(FileSystem::ToPath(" "), ArgumentNullException);
    // The length is given because a plain literal would end at the zero character.
    EXPECT_THROW(FileSystem::IsDirectory(std::string("a\0", 2)), ArgumentException);

    const TemporaryFolder temporary;
    const std::string folder = temporary.path + "/a/b";
    EXPECT_EQ(FileSystem::CreateDirectoryIfNotExists(folder), folder);
    EXPECT_TRUE(FileSystem::IsDirectory(folder));
    // Nothing exists at this path; the slash at its end is enough for it to be judged a folder.
    EXPECT_TRUE(FileSystem::IsDirectory(folder + "/new/"));
    EXPECT_FALSE(FileSystem::IsDirectory(folder + "/new"));
    EXPECT_TRUE(FileSystem::DeleteDirectoryIfExists(temporary.path + "/a", true));
    // Its parent has just been removed with everything in it, so there is nothing left to delete
    // and the answer is false.
    EXPECT_FALSE(FileSystem::DeleteDirectoryIfExists(folder, true));
}

TEST(Crypto, LeavesDataAloneUntilACipherIsNamed)
{
    const Bytes data{1, 2, 3};
    EXPECT_EQ(Crypto::Create().Encrypt(data), data);
    SetVariable("BRINDLE_CRYPTO_TYPE", "AES");
    // Three bytes are padded to one AES block of 16.
    EXPECT_EQ(Crypto::Create().Encrypt(data).size(), 16u);
    SetVariable("BRINDLE_CRYPTO_TYPE", std::nullopt);
    EXPECT_THROW(Crypto::Create("RSA"), ArgumentException);
    EXPECT_THROW(Crypto("RSA", {.Key = "12345678"}), ArgumentException);
    EXPECT_EQ(Crypto::MD5(""), "d41d8cd98f00b204e9800998ecf8427e");
}

TEST(Crypto, EncryptsWithTheSettingsOfEachCipher)
{
    const Bytes data(16, 7);
    for (const char* name : {"AES", "DES", "3DES", "RC2"}) {
        const Crypto crypto = Crypto::Create(name);
        // The data fills its blocks exactly, and padding then adds a whole one: 16 + 16 for AES,
        // 16 + 8 for the ciphers with blocks of 8 bytes. The literal is made a string because
        // comparing two pointers would not compare the text.
        EXPECT_EQ(crypto.Encrypt(data).size(), name == std::string("AES") ? 32u : 24u);
        EXPECT_EQ(crypto.Decrypt(crypto.Encrypt(data)), data);
    }
    // A second instance can read what the first wrote, so key and IV must come from the settings
    // and not be made anew for each instance.
    EXPECT_EQ(Crypto::Create("AES").Decrypt(Crypto::Create("AES").Encrypt(data)), data);
}

TEST(Crypto, TakesTheEnvironmentFirstAndChecksIt)
{
    // Each row spoils one variable while the rest still comes from the settings, so the message
    // can be traced to that variable.
    const std::tuple<const char*, const char*, const char*, const char*> cases[] = {
        {"AES", "BRINDLE_CRYPTO_KEY", "short", "The key is specified as a non-32 character"},
        {"AES", "BRINDLE_CRYPTO_IV", "short", "The IV is not 16 characters."},
        {"AES", "BRINDLE_CRYPTO_KEY_SIZE", "64", "Key size should be 128/192/256"},
        {"AES", "BRINDLE_CRYPTO_BLOCK_SIZE", "64", "The block size must be 0 or 128"},
        {"DES", "BRINDLE_CRYPTO_KEY_SIZE", "128", "Key size should be 64"},
        {"3DES", "BRINDLE_CRYPTO_KEY_SIZE", "256", ""},
        {"AES", "BRINDLE_CRYPTO_KEY", "",
         "The cipher \"AES\" has no BRINDLE_CRYPTO_KEY, neither in the environment nor in "
         "content/settings/Configurations/CryptoSettings.json."},
    };
    for (const auto& [name, variable, value, message] : cases) {
        SetVariable(variable, value);
        try {
            Crypto::Create(name);
            ADD_FAILURE() << variable;
        } catch (const ArgumentException& error) {
            EXPECT_EQ(error.Message(), message);
        }
        SetVariable(variable, std::nullopt);
    }
    SetVariable("BRINDLE_CRYPTO_CIPHER_MODE", "XYZ");
    // An unknown mode fails as a FormatException, which the table above would not catch, so it is
    // tested apart.
    EXPECT_THROW(Crypto::Create("AES"), FormatException);
    SetVariable("BRINDLE_CRYPTO_CIPHER_MODE", std::nullopt);
}
