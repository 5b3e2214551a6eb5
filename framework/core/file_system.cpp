/*
 * Examines and rewrites paths as text, and creates or removes folders. ToPath is the common first
 * step of ToFullPath and IsDirectory, and it refuses a blank path by an exception.
 */
#include "framework/core/file_system.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/text.h"

namespace Brindle::FileSystem {

namespace fs = std::filesystem;

namespace {

void RefuseBlank(std::string_view path)
{
    if (IsBlank(path)) throw ArgumentNullException("The path is empty.");
}

}

bool IsIncorrectPath(std::string_view path) { return path.find('\0') != path.npos; }

bool HasVolume(std::string_view path)
{
    const std::string trimmed = Trim(path);
    // Finds the first character that isn't a letter. It must be a colon with at least one letter
    // before it, so ":/x" has no volume.
    const auto letters = std::find_if(trimmed.begin(), trimmed.end(),
                                      [](char c) { return !((c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z')); });
    return letters != trimmed.begin() && letters != trimmed.end() && *letters == ':';
}

bool IsDirectory(const std::string& path)
{
    RefuseBlank(path);
    if (IsIncorrectPath(path)) throw ArgumentException("Invalid characters are used in the path.");
    // What exists decides first. Only then does the ending count, after conversion, so a final
    // backslash works as well.
    if (FileExists(path)) return false;
    return FolderExists(path) || ToPath(path).ends_with('/');
}

std::string ToPath(std::string_view path)
{
    RefuseBlank(path);
    return Replace(path, "\\", "/");
}

// A relative path starts at the current directory. Dots are resolved by text alone, without
// following symbolic links.
std::string ToFullPath(std::string_view path) { return fs::absolute(ToPath(path)).lexically_normal().generic_string(); }
std::string GetDirectoryName(const std::string& path)
{
    return fs::path(path).parent_path().filename().generic_string();
}

std::string PathCombine(const std::vector<std::string>& paths)
{
    fs::path whole;
    // An absolute part discards what came before it: "a" and "/b" give "/b".
    for (const auto& path : paths) whole /= path;
    return whole.generic_string();
}

std::string CreateDirectoryIfNotExists(const std::string& path)
{
    CreateFolder(path);
    return ToFullPath(path);
}

bool DeleteDirectoryIfExists(const std::string& path, bool recursive)
{
    if (!FolderExists(path)) return false;
    RemoveFolder(path, recursive);
    return true;
}

}
