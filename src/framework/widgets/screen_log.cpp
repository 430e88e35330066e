/*
 * Keeps a short history in one shared overlay, made on the first message and again after
 * `HideLog`.
 */
#include "framework/widgets/screen_log.h"
#include "config/global_settings.h"

COMPONENT(ZubScreenLog);

void ZubScreenLog::Log(const std::string& text) {
    if (!GlobalSettingData::Instance().EnableGUIDebug) return logs::error(text);
    if (!Instance) Instance = create<ZubScreenLog>("ZubScreenLog", &world().root());
    Instance->AddMessage(text);
}

void ZubScreenLog::HideLog() {
    // `Instance` is emptied first, so the next message builds a new overlay.
    if (auto log = std::exchange(Instance, nullptr)) log->node().destroy();
}

void ZubScreenLog::AddMessage(const std::string& text) {
    // Dropping the oldest before adding keeps the list at 21 lines.
    if (MessageList.size() == mostLines) MessageList.pop_front();
    MessageList.push_back(text);
    Lines->text.clear();
    for (auto& line : MessageList) Lines->text += (Lines->text.empty() ? "" : "\n") + line;
}
