/*
 * Reads, writes, moves, lists and locks files through POSIX calls and std::filesystem. Failures
 * that matter to a caller end in Fail, which turns errno or an error_code into an IOException.
 * WriteFile never touches its target directly: WriteAll fills a draft and syncs it, then MoveFile
 * renames it over the target. A descriptor belongs to an OpenFile or a FileLock, whose destructor
 * closes it even when an exception passes.
 */
#include "engine/core/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <limits>
#include <system_error>
#include <utility>

#include "engine/core/exception.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

[[noreturn]] void Fail(const char* what, const std::string& path, const std::error_code& reason)
{
    throw IOException("Can't " + std::string(what) + " \"" + path + "\": " + reason.message() + ".");
}

// Reads errno, so call it right after the failed call, before anything else can overwrite it.
[[noreturn]] void Fail(const char* what, const std::string& path)
{
    Fail(what, path, std::error_code(errno, std::generic_category()));
}

// Closes the file however its function ends.
struct OpenFile {
    int handle;
    ~OpenFile() { Close(); }
    // The handle becomes -1 before the result is known, so the destructor doesn't close it a
    // second time after an explicit Close.
    bool Close() { return handle < 0 || ::close(std::exchange(handle, -1)) == 0; }
};

void WriteAll(const std::string& path, std::string_view data)
{
    OpenFile file{::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666)};
    if (file.handle < 0) Fail("write", path);
    // write may take fewer bytes than offered or be interrupted by a signal; the loop goes on with
    // whatever is left.
    while (!data.empty()) {
        const auto written = ::write(file.handle, data.data(), data.size());
        if (written < 0 && errno != EINTR) Fail("write", path);
        if (written > 0) data.remove_prefix(written);
    }
    // The data must be on the disk before WriteFile renames the draft, or a power cut could leave
    // the new name with missing content. Closing can report a late write error too, so it is
    // checked.
    if (::fsync(file.handle) != 0 || !file.Close()) Fail("write", path);
}

}

std::string ReadFile(const std::string& path)
{
    const OpenFile file{::open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    struct stat info{};
    if (file.handle < 0 || ::fstat(file.handle, &info) != 0) Fail("read", path);

    // The size is a hint: some files tell none, others grow meanwhile.
    std::string data(static_cast<std::size_t>(info.st_size) + 1, '\0');
    // The spare byte lets the end show without growing: for 100 bytes the first read fills 100 of
    // 101, the second returns 0. A file that claims size 0 starts with 1 byte and grows to 4098.
    for (std::size_t size = 0;;) {
        const auto count = ::read(file.handle, data.data() + size, data.size() - size);
        if (count < 0 && errno != EINTR) Fail("read", path);
        if (count == 0) {
            data.resize(size);
            return data;
        }
        if (count > 0) size += count;
        if (size == data.size()) data.resize(size * 2 + 4096);
    }
}

void WriteFile(const std::string& path, std::string_view data)
{
    // The draft lies in the target's folder because rename can't cross file systems.
    const std::string draft = path + "." + std::to_string(::getpid()) + ".tmp";
    try {
        WriteAll(draft, data);
        MoveFile(draft, path);
    } catch (...) {
        ::unlink(draft.c_str());
        throw;
    }
}

bool FileExists(const std::string& path)
{
    std::error_code ignored;
    return fs::is_regular_file(path, ignored);
}

bool FolderExists(const std::string& path)
{
    std::error_code ignored;
    return fs::is_directory(path, ignored);
}

void CreateFolder(const std::string& path)
{
    std::error_code error;
    fs::create_directories(path, error);
    if (error) Fail("create", path, error);
}

void RemoveFile(const std::string& path)
{
    if (::unlink(path.c_str()) != 0 && errno != ENOENT) Fail("remove", path);
}

void RemoveFolder(const std::string& path, bool withContents)
{
    std::error_code error;
    // Without contents, a folder that still holds something is an error; a missing folder is none
    // either way.
    withContents ? fs::remove_all(path, error) : fs::remove(path, error);
    if (error) Fail("remove", path, error);
}

void MoveFile(const std::string& from, const std::string& to)
{
    if (std::rename(from.c_str(), to.c_str()) != 0) Fail("write", to);
}

std::vector<std::string> ListFiles(const std::string& folder, bool deep)
{
    std::vector<std::string> paths;
    std::error_code error;
    const auto list = [&](auto entries) {
        for (; !error && entries != decltype(entries)(); entries.increment(error)) {
            if (entries->is_regular_file(error)) paths.push_back(entries->path().generic_string());
        }
    };
    deep ? list(fs::recursive_directory_iterator(folder, error)) : list(fs::directory_iterator(folder, error));
    if (error) Fail("list", folder, error);
    std::sort(paths.begin(), paths.end());
    return paths;
}

std::uint64_t FreeSpace(const std::string& folder)
{
    std::error_code error;
    const auto space = fs::space(folder, error);
    // An unknown amount counts as plenty, so that a check for enough space doesn't fail on it.
    return error ? std::numeric_limits<std::uint64_t>::max() : space.available;
}

FileLock::FileLock(const std::string& path) : _file(::open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0666))
{
    if (_file < 0) Fail("write", path);
    // LOCK_NB returns at once instead of waiting. Only EWOULDBLOCK means that the lock is taken;
    // other errors count as held.
    _isHeld = ::flock(_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;  // some file systems know no locks
}

FileLock::~FileLock() { ::close(_file); }

}
