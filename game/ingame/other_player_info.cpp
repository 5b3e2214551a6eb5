/*
 * Shows one member of the room: Bind sets the name, colour and mark, and updates change the hero's
 * icon and attribute along with the leader. Once the player is gone, the entry says farewell and
 * hides itself after four seconds. Bind has to come before the first update, since an empty
 * _player counts as having left.
 */
#include "game/ingame/other_player_info.h"

#include "engine/core/text.h"
#include "engine/render/theme.h"
#include "engine/rx/time.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "game/data/models/character.h"
#include "game/ingame/character_icon.h"
#include "game/player/character.h"
#include "game/player/member_color.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/ui/common_sprite.h"

namespace Orvane {

FIELDS(OtherPlayerInfo, MemberColor, OwnMark, Name, Icon, AttributeIcon)

void OtherPlayerInfo::Bind(PlayerController& player)
{
    _player = &player;
    // Whoever runs alone is shown by his name, without mark or colour.
    const bool isOwnInTeam = !player.IsRemote() && RunCoordinator::Instance().Players().size() > 1;
    Name->SetText(isOwnInTeam ? HomeHelper::OwnName : player.Name());
    OwnMark->SetActive(isOwnInTeam);
    MemberColor->Self().SetActive(isOwnInTeam || player.IsRemote());
    MemberColor->SetColor(MemberColorOf(player));
    Self().SetActive(true);
}

void OtherPlayerInfo::SayFarewell()
{
    constexpr double readIn = 4;  // seconds
    Self().Get<Rectangle>()->SetWidth(380);
    // The label still holds the name, which goes into the farewell. A second call would wrap the
    // whole sentence again; _hasLeft prevents that.
    Name->SetText(Format("{0}さんが、ぬけました", Name->Text()));
    MemberColor->SetColor(Theme::Instance().ColorOf("quiet"));
    Timer(readIn).Subscribe([this](std::int64_t) { Self().SetActive(false); }).AddTo(this);
}

void OtherPlayerInfo::OnUpdate()
{
    if (!_player) {
        if (!std::exchange(_hasLeft, true)) SayFarewell();
        return;
    }
    const int leader = _player->CurrentCharacterIndex().Value();
    if (leader < 0 || std::exchange(_leader, leader) == leader) return;
    const auto& master = *_player->CurrentCharacter().Master();
    Icon->ChangeIcon(master.ID);
    AttributeIcon->SetPicture(CommonSprite::GetAttributeIcon(master.Attributes));
}

}
