#include "game/ingame/other_player_info.h"

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/models/character.h"
#include "game/ingame/character_icon.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/ui/common_sprite.h"

namespace Orvane {

FIELDS(OtherPlayerInfo, Name, Icon, AttributeIcon)

void OtherPlayerInfo::Bind(PlayerController& player)
{
    _player = &player;
    Name->SetText(player.Name());
    Self().SetActive(true);
}

// It goes with its member.
void OtherPlayerInfo::OnUpdate()
{
    if (!_player) return Self().SetActive(false);
    const int leader = _player->CurrentCharacterIndex().Value();
    if (leader < 0 || std::exchange(_leader, leader) == leader) return;
    const auto& master = *_player->CurrentCharacter().Master();
    Icon->ChangeIcon(master.ID);
    AttributeIcon->SetPicture(CommonSprite::GetAttributeIcon(master.Attributes));
}

}
