/*
 * Plays the crowning of a car in three routines: `blend` clears the stage, `appear` brings the car
 * up in a flash, and `crown` drops a crown on its roof. They are meant to run in this order, each
 * awaited, with `showcase` and `stage` set beforehand. The helpers mostly start tweens and return
 * at once, so the routines wait by the same time constants that the tweens use. `crown` sets
 * `body` and `kingsCrown`, on which `gleam`, `dip`, `settle` and `placeOfCrown` rely.
 */
#include "refit/kings/coronation.h"
#include "engine/space/pose.h"
#include "engine/space/prop.h"
#include "framework/sound/sound_manager.h"

COMPONENT(Coronation);

namespace {
constexpr float leaveTime = 0.42f, drawBackTime = 0.2f, dashTime = 0.17f;  // of the cars that are blended
constexpr vec2 apart{150, 108};  // from the middle of the stage to where they face each other

/// The middle of the roof, in the frame of the car's body: spoilers and fins are not meant.
vec3 roofOf(const GameCarHandler& car) {
    // Casts rays straight down along the car, from 32% of its length behind the body's origin to
    // 32% before it, in steps of 4%. Hits within 0.05 of the highest count as roof, and their mean
    // z is its middle. Heights of 1.30, 1.42 and 1.45 leave the last two; at z 0.2 and 0.4 the
    // middle is 0.3.
    constexpr float cabin = 0.32f, above = 5, beside = 0.2f, level = 0.05f;  // the first is a share of the length
    const Bounds& box = car.Shape().bounds;
    std::vector<vec3> points;
    for (float share = -cabin; share <= cabin; share += 0.04f) {
        vec3 from = toWorld(car.CarBodyRoot, {beside, above, share * (box.high.z - box.low.z)});
        if (auto hit = car.raycast({from, {0, -1, 0}})) points.push_back(toLocal(car.CarBodyRoot, hit->point));
    }
    // Without a hit the top of the bounds has to do; going on would look for the maximum of an
    // empty list.
    if (points.empty()) return {0, box.high.y, 0};
    float top = std::ranges::max(points, {}, &vec3::y).y, sum = 0;
    // The highest point itself stays, so the division below never meets a zero.
    std::erase_if(points, [top](vec3 point) { return point.y < top - level; });
    for (vec3 point : points) sum += point.z;
    return {0, top, sum / float(points.size())};
}
}

void Coronation::gather(const RefList<Image>& pictures) {
    for (size_t index = 0; index < pictures.size(); ++index) {
        Node* slot = &pictures[index]->node();
        auto car = create<Image>("_Kings/BlendedCar", Blended);
        Node* node = &car->node();
        car->picture = pictures[index]->shown();
        ui::setPlace(node, ui::placeOf(slot));
        slot->hide();
        // Spreads the pictures evenly round an ellipse. Two of them get the angles pi and 0, which
        // puts them 150 to the left and 150 to the right of the stage.
        float angle = glm::pi<float>() * (1 - 2 * float(index) / float(pictures.size()));  // the first is on the left
        vec2 side = apart * vec2(std::cos(angle), std::sin(angle));
        // Measured between two places on the screen, from the slot's centre to its upper edge, so
        // that the new picture starts as large as the one it replaces.
        float height = 2 * glm::distance(ui::placeOf(slot), ui::placeOf(slot, {0, ui::sizeOf(slot).y / 2}));
        float size = height / ui::sizeOf(node).y;
        // Pictures on the left are mirrored to look towards the middle. The limit is -1 and not 0
        // because the cosine of a quarter turn is not exactly zero, and rounding could flip a
        // picture that stands in the middle.
        float facing = side.x < -1 ? -1.f : 1.f;  // photos look to the left
        node->scale = {size * facing, size, 1};
        scaleTo(node, vec3(facing, 1, 1), leaveTime, Ease::backOut);
        ui::flyTo(node, stage + side, leaveTime, Ease::quadInOut);
        // Each delay is the sum of the times before it, so the flights follow one another: out
        // until 0.42 s, back until 0.62 s, together at 0.79 s.
        ui::flyTo(node, stage + side * 1.2f, drawBackTime, Ease::quadOut).delay(leaveTime);
        ui::flyTo(node, stage, dashTime, Ease::cubicIn).delay(leaveTime + drawBackTime);
    }
}

Routine Coronation::blend(RefList<Image> pictures) {
    constexpr float crouchTime = 0.25f;
    playSound("_Sounds/Collectrewards", 0.3f);
    if (showcase->CarItem) scaleTo(showcase->CarItem, pictures.empty() ? 0.85f : 0, crouchTime, Ease::quadIn);
    gather(pictures);
    // Lasts exactly as long as the flights that `gather` started; the pictures are destroyed right
    // after, so a shorter wait would cut the dash off.
    co_await seconds(pictures.empty() ? crouchTime : leaveTime + drawBackTime + dashTime);
    Blended->destroyChildren();
}

void Coronation::flash() {
    constexpr float flashTime = 0.42f;
    Flash->node().show();
    Flash->alpha = 0.8f;
    fadeTo(Flash, 0, flashTime, Ease::quadOut).then([this] { Flash->node().hide(); });
    ui::setPlace(Burst, stage);
    Burst->show();
    Burst->scale = vec3(0.6f);
    scaleTo(Burst, 3, flashTime, Ease::cubicOut);
    fadeTo(Burst->find<Widget>(), 0, flashTime).then([this] { Burst->hide(); });
}

Routine Coronation::appear() {
    constexpr float riseTime = 0.45f, spinTime = 0.9f, spin = 300;
    // Starts in the same frame in which the car jumps to half its size, and so covers the jump.
    flash();
    playSound("_Sounds/sahua");
    if (Ref<Node> king = showcase->CarItem) {
        king->scale = vec3(0.5f);
        scaleTo(king, 1, riseTime, Ease::cubicOut);  // no larger for a moment: a long one's wing would be cut off
        tween(king, spin, 0, spinTime, Ease::cubicOut, [king](float yaw) { king->angles.y = yaw; });
    }
    // Waits for the growth but not for the spin, which goes on for another 0.45 s while the caller
    // proceeds.
    co_await seconds(riseTime);
}

Routine Coronation::crown() {
    constexpr float hover = 1.35f, lift = 0.18f;  // metres above the roof, and what it draws back before it falls
    constexpr float appearTime = 0.3f, liftTime = 0.14f, fallTime = 0.28f;
    auto king = showcase->CarItem ? showcase->CarItem->find<GameUsedCarItem>() : nullptr;
    // `kingsCrown` then stays null, and `placeOfCrown` answers with the stage.
    if (!king) co_return;
    body = king->CarHandler->CarBodyRoot;
    // As a child of the body, the crown follows the car's turning and its dip, and its heights are
    // in the same frame as those of `roofOf`.
    kingsCrown = &Prop::create("models/props/crown", body)->node();
    vec3 roof = roofOf(*king->CarHandler);
    kingsCrown->position = roof + vec3(0, hover, 0);
    kingsCrown->scale = vec3(0);
    gleam(1, appearTime);
    scaleTo(kingsCrown, 1, appearTime, Ease::backOut);
    // Takes 0.72 s, the sum of all three phases, so the crown stops turning just as it lands.
    tween(kingsCrown, -300, 0, appearTime + liftTime + fallTime, Ease::quadOut,
          [crown = kingsCrown](float yaw) { crown->angles.y = yaw; });
    moveYTo(kingsCrown, roof.y + hover + lift, liftTime, Ease::quadOut).delay(appearTime);
    co_await seconds(appearTime + liftTime);
    // Awaited so that the sound, the gleam and the dip fall on the moment of contact.
    co_await moveYTo(kingsCrown, roof.y, fallTime, Ease::quadIn);
    playSound("_Sounds/bumper_hit");
    gleam(1, 0.4f);
    dip();
    settle(roof.y);
}

/// Gold shines more than a studio's soft light makes it.
void Coronation::gleam(float cover, float time) {
    // `cover` is the share of gold at the start; it eases to 0.3 and stays there.
    constexpr float lasting = 0.3f;
    constexpr uint32_t gold = 0xFFC820;
    auto surface = kingsCrown->findBelow<Surface>();
    tween(surface, cover, lasting, time, Ease::quadOut, [surface](float now) { surface->highlight = Tint(gold, now); });
}

/// The car goes down on its springs.
void Coronation::dip() {
    constexpr float depth = 0.07f, downTime = 0.07f, upTime = 0.3f;
    // Read from the body as it stands, so one dip has to end before the next begins, or the car
    // would come to rest too low.
    float rest = body->position.y;
    moveYTo(body, rest - depth, downTime, Ease::quadOut);
    moveYTo(body, rest, upTime, Ease::backOut).delay(downTime);
}

Routine Coronation::settle(float roof) {
    // Squashed by the landing, wide and low. The bounces follow free fall: a quarter of the
    // height, 0.09 after 0.36, takes half the time.
    kingsCrown->scale = {1.22f, 0.66f, 1.22f};
    scaleTo(kingsCrown, 1, 0.16f, Ease::backOut);
    for (auto [height, time] : {std::pair(0.36f, 0.15f), std::pair(0.09f, 0.075f)}) {
        co_await moveYTo(kingsCrown, roof + height, time, Ease::quadOut);
        co_await moveYTo(kingsCrown, roof, time, Ease::quadIn);
    }
}

vec2 Coronation::placeOfCrown() const {
    constexpr float middle = 0.25f;  // metres above its hem
    return kingsCrown ? showcase->placeOnScreen(toWorld(kingsCrown, {0, middle, 0})) : stage;
}
