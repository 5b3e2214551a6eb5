/*
 * Checks reading, writing, listing and removing files, each test in a temporary folder of its own,
 * and then the variables of the process. Failures come as IOException with the path and the
 * system's reason in the message.
 */
#include "engine/core/files.h"

#include <gtest/gtest.h>

#include "engine/core/exception.h"
#include "engine/core/process.h"
#include "tests/support/temporary_folder.h"

using namespace engine;

TEST(Files, ReplacesAFileAsAWholeAndLeavesNothingBeside)
{
    const TemporaryFolder folder;
    const std::string path = folder.path + "/a.json";
    // The length keeps the zero byte, at which a C string would end.
    const std::string data = std::string("a\0b", 3) + std::string(10000, 'x');
    WriteFile(path, "before");
    WriteFile(path, data);
    EXPECT_EQ(ReadFile(path), data);
    // Anything written beside the file on the way to replacing it would show up here.
    EXPECT_EQ(ListFiles(folder.path), std::vector<std::string>{path});

    CreateFolder(folder.path + "/taken/deep");
    // A folder of that name is in the way and must not be replaced.
    EXPECT_THROW(WriteFile(folder.path + "/taken", "x"), IOException);
    WriteFile(folder.path + "/taken/deep/b", "");
    EXPECT_EQ(ReadFile(folder.path + "/taken/deep/b"), "");
    // With true the list goes down into subfolders, but names only files.
    EXPECT_EQ(ListFiles(folder.path, true), (std::vector<std::string>{path, folder.path + "/taken/deep/b"}));
}

TEST(Files, NamesThePathAndTheReasonOfAFailure)
{
    const TemporaryFolder folder;
    try {
        ReadFile(folder.path + "/missing");
        FAIL();
    } catch (const IOException& error) {
        EXPECT_EQ(error.Message(), "Can't read \"" + folder.path + "/missing\": No such file or directory.");
    }
    EXPECT_THROW(ReadFile(folder.path), IOException);
    EXPECT_THROW(WriteFile(folder.path + "/missing/a", "x"), IOException);
    EXPECT_THROW(ListFiles(folder.path + "/missing"), IOException);
    // Removing what isn't there counts as done.
    EXPECT_NO_THROW(RemoveFile(folder.path + "/missing"));
    WriteFile(folder.path + "/a", "x");
    // Without leave to remove the contents, a folder that holds something stays.
    EXPECT_THROW(RemoveFolder(folder.path, false), IOException);
    EXPECT_TRUE(FileExists(folder.path + "/a") && !FileExists(folder.path) && FolderExists(folder.path));
}

TEST(Environment, TellsEmptyFromMissing)
{
    SetVariable("SKYVAULT_TEST", "");
    EXPECT_EQ(GetVariable("SKYVAULT_TEST"), "");
    SetVariable("SKYVAULT_TEST", std::nullopt);
    EXPECT_EQ(GetVariable("SKYVAULT_TEST"), std::nullopt);
    // The first "=" ends a variable's name, so a name can't contain one.
    EXPECT_THROW(SetVariable("A=B", "x"), ArgumentException);
    EXPECT_NE(CommandLine().find("tests"), std::string::npos);
}
