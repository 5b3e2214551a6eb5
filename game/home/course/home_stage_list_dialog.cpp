/*
 * Lists the home stages and reports which one the player picks. Open pairs each quest of type Home
 * with the home stage of the same StageID and fills one cell per pair; a tap on an unlocked cell
 * sends its ID to Choose, which closes the dialog and then reports through OnChange. The selection
 * in gv isn't touched here; that is left to the subscriber.
 */
#include "game/home/course/home_stage_list_dialog.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/master_loader.h"
#include "game/data/models/quest.h"
#include "game/data/tables/home_tables.h"
#include "game/state/gv.h"
#include "game/ui/image_asset.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(HomeStageListContent, StageButton, Thumb, StageName, Description, Selected, Lock)
FIELDS(HomeStageListDialog, BASE(DialogBase), CloseButton, Stages)

// ---- One place

void HomeStageListContent::OnCreate()
{
    ScreenPart::OnCreate();
    Bind(StageButton, MenuButtonType::Common, [this]() -> Stream<Unit> {
        // The level is read at the tap, so one gained since Initialize counts: a _releaseLevel of
        // 10 stops level 9 and lets level 10 through.
        if (gv::Instance().CurrentUser.Status.LV < _releaseLevel) {
            return MessageBox::Confirm("解放条件", Format("プレイヤーLv{0}で解放されます。", _releaseLevel),
                                       MenuButtonType::CloseWindow);
        }
        _chosen.OnNext(_stageID);
        return ReturnUnit();
    });
}

void HomeStageListContent::Initialize(const Models::Quest& quest, const Models::HomeStageData& stage)
{
    const auto& user = gv::Instance().CurrentUser;
    _stageID = stage.ID;
    Self().SetName(stage.ID);
    _releaseLevel = quest.ReleaseConditionLevel;
    // Both flags set their parts either way, so a cell that is initialised again keeps no lock or
    // mark from before.
    const bool isLocked = user.Status.LV < _releaseLevel;
    const bool isSelected = stage.ID == user.HomeStage.SelectedStageID;
    ImageAsset::LoadAndSet(Thumb, quest.ThumbName, LoadingSizeRate::Middle);
    Thumb->SetColor(isLocked ? Color(1, 1, 1, 0.5f) : Color::White);
    StageName->SetText(stage.Name);
    Description->SetText(isLocked ? Format("プレイヤーLv{0}で解放", _releaseLevel) : quest.Description);
    Selected->SetActive(isSelected);
    Lock->SetActive(isLocked);
}

// ---- All of them

void HomeStageListDialog::OnCreate()
{
    DialogBase::OnCreate();
    BindClose(CloseButton);
}

Stream<Unit> HomeStageListDialog::Open()
{
    return Defer([this] {
        struct Row {
            Models::QuestPtr quest;
            const Models::HomeStageData* stage;
        };
        using Stage = Models::HomeStageData;
        const auto stages = MasterHelper::GetMaster<Models::HomeStage>("HomeStage");
        std::vector<Row> rows;
        for (const auto& quest : MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue")->Quests) {
            if (quest->Type != Models::QuestType::Home) continue;
            const auto stage = std::ranges::find(stages->HomeStages, quest->StageID, &Stage::StageID);
            // A quest without a matching home stage gets no row.
            if (stage != stages->HomeStages.end()) rows.push_back({quest, &*stage});
        }
        SetActive(true);
        // Ends the subscriptions of an earlier Open before the cells are bound again.
        _rows.Clear();
        Stages->Show<HomeStageListContent>(std::move(rows), [this](HomeStageListContent& cell, const Row& row) {
            cell.Initialize(*row.quest, *row.stage);
            cell.OnChoose().SwitchMap([this](const std::string& id) { return Choose(id); }).Subscribe().AddTo(_rows);
        });
        return DialogBase::Open();
    });
}

Flow<Unit> HomeStageListDialog::Choose(std::string stageID)
{
    // Subscribers hear of the change after the dialog has closed. Picking the present stage just
    // closes it.
    co_await Close(Cause::Close);
    if (stageID != gv::Instance().CurrentUser.HomeStage.SelectedStageID) _change.OnNext(stageID);
}

}
