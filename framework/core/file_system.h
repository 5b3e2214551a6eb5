#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "framework/names.h"

namespace Brindle::FileSystem {

bool IsIncorrectPath(std::string_view path);  // holds what no path may hold
bool HasVolume(std::string_view path);        // "C:/x"
bool IsDirectory(const std::string& path);    // one that doesn't exist is judged by a slash at its end
std::string ToPath(std::string_view path);    // with slashes alone
std::string ToFullPath(std::string_view path);
std::string GetDirectoryName(const std::string& path);  // of "a/b/c.txt": "b"
std::string PathCombine(const std::vector<std::string>& paths);
std::string CreateDirectoryIfNotExists(const std::string& path);  // yields its full path
bool DeleteDirectoryIfExists(const std::string& path, bool recursive);

}
