#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Files by path. What fails throws IOException with the path and the reason.
namespace engine {

std::string ReadFile(const std::string& path);

// Replaces the file as a whole: whoever reads it meanwhile, or after a power cut, finds the old or the new text.
void WriteFile(const std::string& path, std::string_view data);

bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);
void CreateFolder(const std::string& path);  // with those above it; one that exists is fine
void RemoveFile(const std::string& path);    // one that is missing is fine
void RemoveFolder(const std::string& path, bool withContents);
void MoveFile(const std::string& from, const std::string& to);

// Paths below the folder, sorted; with `deep` also those in folders below.
std::vector<std::string> ListFiles(const std::string& folder, bool deep = false);

// In bytes; without limit if nobody can tell.
std::uint64_t FreeSpace(const std::string& folder);

// Something that only one process may use at a time. It is free again when this ends or the process does, in whatever
// way. The file itself stays and is empty.
class FileLock {
public:
    explicit FileLock(const std::string& path);
    ~FileLock();
    FileLock(const FileLock&) = delete;

    bool IsHeld() const { return _isHeld; }  // false: another has it

private:
    int _file;
    bool _isHeld;
};

}
