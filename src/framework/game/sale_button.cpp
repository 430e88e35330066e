/*
 * Builds a sale token from its template, fills it from the chat message and plays its way to the
 * task key. The token hides for half a second, pops up, swells twice and then shrinks in flight.
 */
#include "framework/game/sale_button.h"
#include "core/message_item.h"

COMPONENT(GameSaleBtnItem);

Ref<GameSaleBtnItem> GameSaleBtnItem::Create(std::shared_ptr<MessageItem> CurMessage, Node* parent) {
    auto button = create<GameSaleBtnItem>("SaleBtnItem", parent);
    button->InitUI(CurMessage);
    return button;
}

void GameSaleBtnItem::InitUI(std::shared_ptr<MessageItem> CurMessage) {
    SelfCurMessage = CurMessage;
    IconImage->sprite = "cars/ico_" + CurMessage->CarType;
    Timer->text = "10:00";
    Count->text = "0/3";
}

Routine GameSaleBtnItem::dropAndFly(vec2 place, Ref<Node> taskKey) {
    constexpr float pulseTime = 0.17f, flightTime = 0.5f;
    constexpr vec2 lower{0, -137};  // a tenth of the screen
    ui::setPlace(&node(), place + 2.0f * lower);
    node().scale = vec3(0);
    co_await seconds(0.5);
    node().scale = vec3(1);
    co_await seconds(pulseTime);
    for (int pulse = 0; pulse < 2; ++pulse) {
        co_await scaleTo(&node(), 1.2f, pulseTime);
        co_await scaleTo(&node(), 1, pulseTime);
    }
    // After this wait 2 seconds have passed: 0.5 + 0.17 + 4 * 0.17 + 0.65.
    co_await seconds(0.65);
    if (!taskKey) co_return;
    // Neither tween is awaited: both run together, and the routine ends before the token lands.
    ui::flyTo(&node(), ui::placeOf(taskKey) + lower, flightTime);
    scaleTo(&node(), 0, flightTime);  // the key is behind the phone, which shows a customer's face there
}
