/*
 * Turns the current session into a JSON object, first the state of the room and then one entry for
 * each member. It only reads, and it works at any moment: without a manager or a session the
 * result is an empty value.
 */
#pragma once

#include <string>

#include "engine/core/json.h"
#include "game/session/session_manager.h"

// The room as the game of this moment sees it, for a record; none outside.
inline engine::Json SeenRoom()
{
    using engine::Json;
    const auto manager = Orvane::SessionManager::TryInstance();
    const auto session = manager ? manager->CurrentSession().Value() : nullptr;
    if (!session) return {};
    // A property may not have received its value yet. It is then recorded as the default of its
    // type, such as false, 0 or an empty text, so a record can't tell "not yet known" from these.
    const auto now = [](const auto& property) {
        return property.HasValue() ? property.Value() : std::decay_t<decltype(property.Value())>();
    };
    Json room;
    room.Set("leads", Json(now(session->IsHost())));
    room.Set("is open", Json(session->IsOpen()));
    room.Set("is visible", Json(session->IsVisible()));
    room.Set("is a team", Json(session->IsTeamSession()));
    room.Set("all are ready", Json(now(session->IsAllReadied())));
    room.Set("calls back", Json(now(session->IsForceReadyCancel())));
    room.Set("has started", Json(now(session->IsQuestStart())));
    room.Set("plays", Json(now(session->SelectedQuestID())));
    room.Set("hopes for", Json(static_cast<int>(now(session->LimitType()))));
    Json::List members;
    for (const auto& [number, member] : session->Members().Items()) {
        // Members are told apart by their number in the room, as names may be alike.
        Json one;
        one.Set("ID", Json(std::to_string(number)));
        one.Set("name", Json(now(member->PlayerDetail()).Name));
        one.Set("leads", Json(member->IsHost()));
        one.Set("readiness", Json(static_cast<int>(now(member->CurrentReadyState()))));
        one.Set("is of the team", Json(member->IsTeamMember()));
        one.Set("searches", Json(now(member->IsMatching())));
        one.Set("hopes for", Json(static_cast<int>(now(member->HopedLimitType()))));
        one.Set("is in", Json(now(member->CurrentScene())));
        members.push_back(std::move(one));
    }
    room.Set("member", std::move(members));
    return room;
}
