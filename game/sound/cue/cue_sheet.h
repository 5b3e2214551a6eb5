#pragma once

#include <memory>
#include <string>

#include "engine/audio/sound_bank.h"
#include "engine/rx/subscription.h"
#include "framework/names.h"

namespace Orvane::Cue {

// The sound bank behind a sound name, or what became of it.
class ICueSheet {
public:
    virtual ~ICueSheet() = default;

    virtual const std::shared_ptr<SoundBank>& AcbAsset() const = 0;  // none while it is being downloaded
    virtual bool IsLoaded() const = 0;
    virtual bool IsError() const = 0;
    virtual bool DontRelease() const = 0;
    virtual void Destroy() = 0;

    bool IsDone() const { return IsLoaded() || IsError(); }
};

// A bank that came with the application and stays.
class LocalCueSheet final : public ICueSheet {
public:
    explicit LocalCueSheet(std::shared_ptr<SoundBank> acbAsset);

    const std::shared_ptr<SoundBank>& AcbAsset() const override { return _acbAsset; }
    bool IsLoaded() const override { return _acbAsset->IsLoaded(); }
    bool IsError() const override { return _acbAsset->IsError(); }
    bool DontRelease() const override { return true; }
    void Destroy() override;

private:
    std::shared_ptr<SoundBank> _acbAsset;
};

// A bank that is downloaded when its sound is first asked for. Its own life carries the download, so that it goes on
// when whoever asked first no longer waits.
class RemoteCueSheet final : public ICueSheet {
public:
    explicit RemoteCueSheet(std::string sheetName);

    const std::shared_ptr<SoundBank>& AcbAsset() const override { return _acbAsset; }
    bool IsLoaded() const override { return _acbAsset && _acbAsset->IsLoaded(); }
    bool IsError() const override { return HasFailed() || (_acbAsset && _acbAsset->IsError()); }
    bool DontRelease() const override { return false; }
    void Destroy() override;

    bool HasFailed() const { return !_failure.empty(); }  // the download; a new one may do better
    const std::string& Failure() const { return _failure; }

private:
    std::string _sheetName;
    std::shared_ptr<SoundBank> _acbAsset;
    std::string _failure;
    Life _download;
};

}
