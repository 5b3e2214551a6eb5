#pragma once

#include <string>

#include "framework/names.h"

namespace Orvane::Cue {

// How all sounds together are mixed: a settings file under a name.
class LocalAcfFile {
public:
    LocalAcfFile(std::string name, std::string acfAsset) : Name(std::move(name)), _acfAsset(std::move(acfAsset)) {}
    virtual ~LocalAcfFile() = default;

    std::string Name;
    virtual const std::string& AcfAsset() const { return _acfAsset; }

    void Register() const;  // throws when the file is missing or damaged

private:
    std::string _acfAsset;
};

}
