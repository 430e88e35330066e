#pragma once
#include "engine/engine.h"

struct MessageItem;

/// The token of a discount sale: a chat drops it, and it vanishes towards the task key, where the sale will be found.
class GameSaleBtnItem : public Component {
public:
    BIND(Image, IconImage);
    BIND(Text, Timer, Count);
    std::shared_ptr<MessageItem> SelfCurMessage;

    static Ref<GameSaleBtnItem> Create(std::shared_ptr<MessageItem> CurMessage, Node* parent);
    void InitUI(std::shared_ptr<MessageItem> CurMessage);
    Routine dropAndFly(vec2 place, Ref<Node> taskKey);
};
