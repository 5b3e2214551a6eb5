/*
 * Connects the page's volume sliders, toggles and control choices with the sound player and the
 * stored preferences. OnCreate wires the widgets, so that a change is heard at once; OnEnable
 * fills them from what is stored. Changes are written back only by SaveVolume. Volumes and kinds
 * belong together by index, so Volumes must keep the order of kinds and must not be longer.
 */
#include "game/options/enviroment_options.h"

#include "framework/prefs/player_prefs.h"
#include "game/options/control_options.h"
#include "game/sound/character_voice.h"
#include "game/sound/sound_player.h"
#include "game/sound/stored_volumes.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(EnviromentOptions::Volume, Toggle, Slider, Value)
FIELDS(EnviromentOptions, Volumes, Controls)

namespace {

namespace Prefs = PlayerPrefsStaticInstance;
using namespace StoredVolumes;

// The slider value that means full volume: 7 becomes 0.7 for the sound player.
constexpr float full = 10;

// In the order of the page.
const struct Kind {
    const char* volumeKey;
    const char* toggleKey;
    void (*change)(float);
    void (*playSample)();  // what shows how loud it is now; music plays anyway
} kinds[] = {
    {BGM_Volume, BGM_Toggle, [](float volume) { SoundPlayer::Instance().ChangeBaseBGMVolume(volume); }, [] {}},
    {SFX_Volume, SFX_Toggle, [](float volume) { SoundPlayer::Instance().ChangeBaseSFXVolume(volume); },
     [] { SoundPlayer::Instance().PlaySFX("se_menu_tap_common"); }},
    {VOICE_Volume, VOICE_Toggle, [](float volume) { SoundPlayer::Instance().ChangeBaseVoiceVolume(volume); },
     [] {
         // Without a leader there is nobody to speak, and the change goes without a sample.
         const auto leader = gv::Instance().CurrentParty().LeaderCharacter();
         if (leader) CharacterVoice(leader->Character()).Play(&Models::CharacterVoiceNames::LoginBonusVoiceName);
     }},
};

}

void EnviromentOptions::OnCreate()
{
    for (std::size_t i = 0; i < Volumes.size(); ++i) {
        const auto& [toggle, slider, value] = Volumes[i];
        const auto& kind = kinds[i];
        // The cast drops the fraction, so 7.9 is shown as 7.
        slider->Values().Subscribe([value](float now) { value->SetText(static_cast<int>(now)); }).AddTo(this);
        slider->OnValueChanged()
            .Subscribe([&kind](float now) {
                kind.change(now / full);
                kind.playSample();
            })
            .AddTo(this);
        toggle->OnValueChanged()
            .Subscribe([&kind, slider](bool isOn) {
                // Switching off sends 0 but leaves the slider where it is, so a slider at 6 gives
                // 0.6 again when switched back on.
                slider->SetInteractable(isOn);
                kind.change(isOn ? slider->Value() / full : 0);
            })
            .AddTo(this);
    }
    for (const auto& control : Controls) {
        control->OnSelect().Subscribe([this](GameConfig::ControlType chosen) { SelectControl(chosen); }).AddTo(this);
    }
}

void EnviromentOptions::OnEnable()
{
    for (std::size_t i = 0; i < Volumes.size(); ++i) {
        // Nothing has been saved yet, so the widgets keep the values they came with. SaveVolume
        // writes the toggle together with the volume, so one key answers for both.
        if (!Prefs::HasKey(kinds[i].volumeKey)) continue;
        const auto& [toggle, slider, value] = Volumes[i];
        const bool isOn = Prefs::GetBool(kinds[i].toggleKey);
        // Set silently, or opening the page would play the samples; the text is therefore set by
        // hand below.
        slider->SetValueSilently(Prefs::GetFloat(kinds[i].volumeKey));
        value->SetText(static_cast<int>(slider->Value()));
        slider->SetInteractable(isOn);
        toggle->SetIsOnSilently(isOn);
    }
    // Without a stored choice the present one stays.
    SelectControl(GameConfig::ControlType{Prefs::GetInt(gv::ControlTypeKey, static_cast<int>(_controlType))});
}

void EnviromentOptions::SelectControl(GameConfig::ControlType chosen)
{
    _controlType = chosen;
    // Each one compares the choice with its own type, so the former choice loses its check mark in
    // the same pass.
    for (const auto& control : Controls) control->SetControl(chosen);
}

void EnviromentOptions::SaveVolume() const
{
    for (std::size_t i = 0; i < Volumes.size(); ++i) {
        // The slider's own value is stored, even when the toggle is off, so the loudness isn't
        // lost while the sound is muted.
        Prefs::SetFloat(kinds[i].volumeKey, Volumes[i].Slider->Value());
        Prefs::SetBool(kinds[i].toggleKey, Volumes[i].Toggle->IsOn());
    }
    Prefs::SetInt(gv::ControlTypeKey, static_cast<int>(_controlType));
}

}
