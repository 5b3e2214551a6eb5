#pragma once

#include <optional>
#include <string>

namespace engine {

std::optional<std::string> GetVariable(const std::string& name);
void SetVariable(const std::string& name, const std::optional<std::string>& value);  // none removes it

// The process's whole command line; arguments with blanks stand in quotes.
const std::string& CommandLine();
void SetCommandLine(std::string line);

std::string DeviceModel();  // as its maker calls it

const std::string& ProgramFolder();  // where the running program lies

}
