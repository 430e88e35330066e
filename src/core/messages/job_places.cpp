/*
 * Holds back only chats tagged as races, and only while the race scene's template is missing;
 * unknown groups pass.
 */
#include "core/messages/job_places.h"
#include "core/game_data.h"
#include "core/scene_id.h"
#include "core/tables/dialog_tables.h"
#include "engine/core/template.h"

bool jobHasItsPlace(const std::string& group) {
    const DialogGroup* chat = GameData::DialogGroupDic.find(group);
    if (chat && chat->Tag == "[比赛]") return templateExists(scenePath(SceneId::CarRace));
    return true;
}
