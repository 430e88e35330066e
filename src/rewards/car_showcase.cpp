#include "rewards/car_showcase.h"
#include "car/king_skin.h"

COMPONENT(CarShowcase);

namespace {
constexpr float growTime = 0.1f, braking = 10;
constexpr vec2 filmPixels{720, 720};
}

Routine CarShowcase::InitShowCarItem(CarPtr car) {
    ShowCarmre = ShowCarItem::Create(&world().root(), car);  // like its popup, it outlives scenes
    ShowCarmre->Film->pixels = filmPixels;
    addBackdrop(*car);
    auto item = GameUsedCarItem::Create(ShowCarmre->tCarItemParent, car, false, 64);
    CarItem = &item->node();
    co_await item->CarHandler->built();

    Film->sprite = ShowCarmre->Film->sprite();
    CarItem->scale = vec3(0);
    co_await scaleTo(CarItem, 1, growTime);
    AutoRotate = true;
    OpePanel->OnPressEvent.add(this, [this](bool down, const Pointer&) { AutoRotate = !down; });
    OpePanel->OnDragEvent.add(this, &CarShowcase::onDrag);
}

void CarShowcase::addBackdrop(const CarData& car) {
    constexpr float clearOfTheWords = 0.84f;
    if (auto backdrop = createKingBackdrop(car, &ShowCarmre->Film->node())) backdrop->scale *= clearOfTheWords;
}

void CarShowcase::onDrag(int, const Pointer& pointer) {
    m_DragLerp = true;
    m_DragDelta = pointer.delta;
    ShowCarmre->CamYaw->rotate(m_DragDelta);
}

void CarShowcase::onFrame() {
    if (!AutoRotate) return;
    if (float yaw = ShowCarmre->CamYaw->yaw; swing != vec2(0) && (yaw < swing.x || yaw > swing.y))
        speedState = yaw < swing.x ? 1 : -1;
    if (!m_DragLerp) return ShowCarmre->CamYaw->rotate({speedState, 0});
    m_DragLerp = glm::length(m_DragDelta) >= 1;
    m_DragDelta *= 1 - std::clamp(float(world().clocks.frame) * braking, 0.0f, 1.0f);
    ShowCarmre->CamYaw->rotate(m_DragDelta);
}

void CarShowcase::onDestroy() {
    if (ShowCarmre) ShowCarmre->node().destroy();
}
