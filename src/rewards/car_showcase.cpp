/*
 * Films a car in a studio of its own and shows the film as an image that a finger can turn.
 * InitShowCarItem builds the studio and the car, and only then connects the input. Dragging and
 * the turning of each frame both go through `turning` to the same camera yaw. The studio hangs at
 * the world's root, not below this node, so onDestroy has to remove it.
 */
#include "rewards/car_showcase.h"
#include "car/king_skin.h"

COMPONENT(CarShowcase);

namespace {
constexpr float growTime = 0.1f;
}

Routine CarShowcase::InitShowCarItem(CarPtr car) {
    ShowCarmre = ShowCarItem::Create(&world().root(), car);  // like its popup, it outlives scenes
    ShowCarmre->Film->pixels = vec2(filmPixels);
    addBackdrop(*car);
    auto item = GameUsedCarItem::Create(ShowCarmre->tCarItemParent, car, false, 64);
    CarItem = &item->node();
    const std::string picture = ShowCarmre->Film->sprite();  // from now on the renderer gets it ready, step by step
    co_await item->CarHandler->built();

    // Given to the image only after the car is built, so no half-made car is seen.
    Film->sprite = picture;
    CarItem->scale = vec3(0);
    co_await scaleTo(CarItem, 1, growTime);
    // Until here onFrame returns at once, and so does not touch a studio that is not there yet.
    AutoRotate = turnsByItself;
    OpePanel->OnPressEvent.add(this, [this](bool down, const Pointer&) {
        AutoRotate = turnsByItself && !down;
        if (down) turning = {};
    });
    OpePanel->OnDragEvent.add(this, &CarShowcase::onDrag);
}

void CarShowcase::addBackdrop(const CarData& car) {
    constexpr float clearOfTheWords = 0.84f;
    if (auto backdrop = createKingBackdrop(car, &ShowCarmre->Film->node())) backdrop->scale *= clearOfTheWords;
}

void CarShowcase::turnSideways(bool on) {
    constexpr float wider = 12;  // degrees: the camera comes closer, and the film would cut a long car off
    // Comparing with the old state keeps a repeated call from adding the 12 degrees twice.
    if (std::exchange(sideways, on) != on) ShowCarmre->Film->camera()->fov += on ? wider : -wider;
    ShowCarmre->SetCarmreVector(on);
}

// From studio pixels to a share of the picture, counted from its middle: at 720 pixels, x 540
// gives 0.25, which on an image 400 wide is 100 to the right.
vec2 CarShowcase::placeOnScreen(vec3 point) const {
    const Studio& studio = *ShowCarmre->Film;
    vec2 share = vec2(studio.camera()->toScreen(point)) / studio.pixels - 0.5f;
    return ui::placeOf(&Film->node(), share * ui::sizeOf(&Film->node()));
}

void CarShowcase::onDrag(int, const Pointer& pointer) {
    // Held across, the drag is turned by a quarter: (0, 10) becomes (-10, 0).
    auto asHeld = [this](vec2 way) { return sideways ? vec2(-way.y, way.x) : way; };
    turning.drag(*ShowCarmre->CamYaw, asHeld(pointer.delta), asHeld(pointer.speed));
}

void CarShowcase::onFrame() {
    if (!AutoRotate) return;
    // With a swing of -30 to 30, a yaw of 31 sets the direction to -1 and one of -31 to 1; in
    // between it stays as it was.
    if (float yaw = ShowCarmre->CamYaw->yaw; swing != vec2(0) && (yaw < swing.x || yaw > swing.y))
        speedState = yaw < swing.x ? 1 : -1;
    turning.step(*ShowCarmre->CamYaw, {speedState, 0});
}

void CarShowcase::onDestroy() {
    if (ShowCarmre) ShowCarmre->node().destroy();
}
