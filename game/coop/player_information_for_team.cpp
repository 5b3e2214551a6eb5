/*
 * Fills one place of the team or leaves it free. SetData() shows name, badge colour and up to
 * three characters, and Hide() swaps them for the sign of an empty place. The invite button comes
 * and goes with the host state, whoever stands here.
 */
#include "game/coop/player_information_for_team.h"

#include "engine/ui/button.h"
#include "game/session/home_helper.h"
#include "game/ui/character_face.h"

namespace Orvane {

FIELDS(PlayerInformationForTeam, Parent, Name, EmptyNameObject, LeaderCharacter, Assist1Character, Assist2Character,
       InviteFriendButton, PlayerColor, ReadyRoot)

namespace {

void Show(const Ref<CharacterFace>& face, const OwnedCharacter& character)
{
    // Without a character the face is hidden and nothing is read from the null pointer.
    face->SetActive(character != nullptr);
    if (character) face->Show(character->Character(), character->LV, character->Evolution);
}

}

void PlayerInformationForTeam::InitializeButton(Orvane::ButtonBlock& buttonBlock, const Stream<bool>& canTapButton,
                                                const Stream<bool>& isHostProperty, ButtonAction invite)
{
    BindToOnClick(InviteFriendButton, buttonBlock, canTapButton, MenuButtonType::Common, std::move(invite)).AddTo(this);
    isHostProperty.Subscribe([this](bool isHost) { InviteFriendButton->Self().SetActive(isHost); }).AddTo(this);
}

void PlayerInformationForTeam::SetData(const IPlayerInformation& player, bool isOwn)
{
    // A place without data also loses its ready mark in Hide(). A filled one keeps the mark it
    // has, as nothing below touches it.
    if (!player.HasData()) return Hide();
    Parent->SetActive(true);
    EmptyNameObject->SetActive(false);
    Name->SetText(isOwn ? HomeHelper::OwnName : player.PlayerName);
    PlayerColor->SetColor(HomeHelper::PlayerNameBadgeColor.at(player.PlayerNo));
    Show(LeaderCharacter, player.LeaderCharacter);
    Show(Assist1Character, player.Assist1Character);
    Show(Assist2Character, player.Assist2Character);
}

void PlayerInformationForTeam::Hide()
{
    Parent->SetActive(false);
    EmptyNameObject->SetActive(true);
    SetReady(false);
}

}
