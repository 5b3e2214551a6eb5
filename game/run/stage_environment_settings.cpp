#include "game/run/stage_environment_settings.h"

#include <utility>

namespace Orvane {

using EnvironmentParams = StageEnvironmentSettings::EnvironmentParams;
using EnvironmentApplier = StageEnvironmentSettings::EnvironmentApplier;

FIELDS(EnvironmentParams, SkyBox, AmbientColor, FogColor, Destiny, LightColor, WorldBendHorizontalSize,
       WorldBendHorizontalOffset, WorldBendVerticalSize, WorldBendVerticalOffset)
FIELDS(StageEnvironmentSettings, NormalEnvironment, BossEnvironment)

EnvironmentApplier::EnvironmentApplier(const StageEnvironmentSettings& settings, const Ref<DirectionalLight>& light,
                                       const Ref<WorldBendController>& worldBendController)
    : _settings(settings), _targetLight(light), _targetWorldBendController(worldBendController), _oldParams(Read())
{
}

EnvironmentParams EnvironmentApplier::Read() const
{
    const auto& scene = Environment::Current();
    EnvironmentParams params{.SkyBox = scene.Sky,
                             .AmbientColor = scene.AmbientColor,
                             .FogColor = scene.FogColor,
                             .Destiny = scene.FogDensity};
    if (_targetLight) params.LightColor = _targetLight->Color;
    if (const auto& bend = _targetWorldBendController) {
        params.WorldBendHorizontalSize = bend->HorizontalSize;
        params.WorldBendHorizontalOffset = bend->HorizontalOffset;
        params.WorldBendVerticalSize = bend->VerticalSize;
        params.WorldBendVerticalOffset = bend->VerticalOffset;
    }
    return params;
}

void EnvironmentApplier::Apply(const EnvironmentParams& params) const
{
    auto& scene = Environment::Current();
    scene.Sky = params.SkyBox;
    scene.AmbientColor = params.AmbientColor;
    scene.FogColor = params.FogColor;
    scene.FogDensity = params.Destiny;
    if (_targetLight) _targetLight->Color = params.LightColor;
    if (const auto& bend = _targetWorldBendController) {
        bend->HorizontalSize = params.WorldBendHorizontalSize;
        bend->HorizontalOffset = params.WorldBendHorizontalOffset;
        bend->VerticalSize = params.WorldBendVerticalSize;
        bend->VerticalOffset = params.WorldBendVerticalOffset;
    }
}

void EnvironmentApplier::Dispose()
{
    if (!std::exchange(_isDisposed, true)) Apply(_oldParams);
}

}
