#pragma once

#include <string>

#include "engine/rx/subscription.h"
#include "engine/scenery/environment.h"
#include "framework/names.h"

namespace Orvane {

// How a stage looks, on its way and at its boss.
struct StageEnvironmentSettings {
    struct EnvironmentParams {
        std::string SkyBox;  // of settings/Skies
        Color AmbientColor;  // on clouds
        Color FogColor;
        float Destiny = 0;  // of the fog
        Color LightColor;   // on everything
        float WorldBendHorizontalSize = 0;
        float WorldBendHorizontalOffset = 0;
        float WorldBendVerticalSize = 0;
        float WorldBendVerticalOffset = 0;
    };

    EnvironmentParams NormalEnvironment;
    EnvironmentParams BossEnvironment;

    class EnvironmentApplier;
};

// Gives a scene this look, and its own back in the end.
class StageEnvironmentSettings::EnvironmentApplier final : public Disposable {
public:
    EnvironmentApplier(const StageEnvironmentSettings& settings, const Ref<DirectionalLight>& light,
                       const Ref<WorldBendController>& worldBendController);

    void ChangeNormalEnvironment() const { Apply(_settings.NormalEnvironment); }
    void ChangeBossEnvironment() const { Apply(_settings.BossEnvironment); }
    const std::string& BossSky() const { return _settings.BossEnvironment.SkyBox; }
    void Dispose() override;
    bool IsDisposed() const override { return _isDisposed; }

private:
    EnvironmentParams Read() const;
    void Apply(const EnvironmentParams& params) const;

    const StageEnvironmentSettings _settings;
    const Ref<DirectionalLight> _targetLight;
    const Ref<WorldBendController> _targetWorldBendController;
    const EnvironmentParams _oldParams;
    bool _isDisposed = false;
};

}
