#include "car/pictures/car_icon.h"
#include "car/king_skin.h"
#include "core/cars/car_stock.h"
#include "core/events.h"
#include "core/store/cloud_save.h"

COMPONENT(GameCarScreenImage);

namespace {
/// The mean of several photos of the same thing. What is clear in some of them lends its colour to none.
struct MeanPhoto {
    unsigned count = 0;

    void add(const Picture& photo) {
        size = {photo.width, photo.height};
        sums.resize(photo.pixels.size(), glm::uvec4(0));
        for (size_t i = 0; i < sums.size(); ++i) {
            const glm::uvec4 pixel(photo.pixels[i]);
            sums[i] += glm::uvec4(glm::uvec3(pixel) * pixel.a, pixel.a);
        }
        ++count;
    }
    Picture picture() const {
        Picture mean{size.x, size.y, {}};
        mean.pixels.reserve(sums.size());
        for (glm::uvec4 sum : sums)
            mean.pixels.emplace_back((glm::uvec3(sum) + sum.a / 2) / std::max(sum.a, 1u), (sum.a + count / 2) / count);
        return mean;
    }

private:
    glm::ivec2 size{0};
    std::vector<glm::uvec4> sums;
};

std::shared_ptr<Sprite> loadIcon(const std::string& file) {
    std::string bytes;
    if (!savedFiles().read(file, bytes)) return nullptr;
    if (auto icon = Picture::fromPng(bytes)) return std::make_shared<Sprite>(std::move(*icon));
    logs::warning(file + " is damaged: the yard takes it anew");
    savedFiles().remove(file);
    return nullptr;
}

/// Beside an image whose car has no icon yet: the yard may be photographing a whole garage.
class AwaitedIcon : public Component {
public:
    std::string file;  ///< empty once another car is shown

    void onCreate() override { CarStock::iconStoredAc.add(this, &AwaitedIcon::onStored); }

private:
    void onStored(const std::string& stored) {
        if (stored == file) node().find<Image>()->picture = loadIcon(file);
    }
};
COMPONENT(AwaitedIcon);
}

Wait GameCarScreenImage::renew(CarPtr car) {
    if (car->isKingCar()) return until([] { return true; });
    return until([rig = Create(std::move(car))] { return !rig || rig->CreateFinished; });
}

Ref<GameCarScreenImage> GameCarScreenImage::Create(CarPtr carData) {
    auto rig = create<GameCarScreenImage>("ScreenCutCamera", &world().root());
    rig->SelfCar = std::move(carData);
    ZubEvents::DeleteDataAc.add(rig.get(), [rig](const std::string& name) {
        if (name == CarScreenImageName(*rig->SelfCar)) rig->stillWanted = false;
    });
    CloudSave::takenAc.add(rig.get(),
                           [rig](bool) { rig->stillWanted = false; });  // its number may be another car's now
    rig->Capture();
    return rig;
}

std::string GameCarScreenImage::CarScreenImageName(const CarData& carData) { return CarStock::iconFile(carData); }

std::shared_ptr<Sprite> GameCarScreenImage::LoadSprite(const CarData& carData) {
    return loadIcon(CarScreenImageName(carData));
}

void GameCarScreenImage::DeleteImageCache(const CarData& carData) { CarStock::deleteIcon(carData); }

Routine GameCarScreenImage::Capture() {
    addBackdrop();
    auto car = GameUsedCarItem::Create(tParent, SelfCar, true, 128)->CarHandler;
    car->CarShadow->hide();
    while (!car->Inited()) co_await endOfFrame();
    tParent->angles = CarParentAngle;
    frameCar(*car);

    // One photo has smooth edges, but jagged seams and highlights. Each frame has time for one, and for no packing.
    MeanPhoto icon;
    const vec3 ahead = uiCam->node().angles;
    const float pixel = uiCam->fov / Film->pixels.y;
    for (vec2 aside : {vec2(-1, -1), vec2(-1, 1), vec2(1, -1), vec2(1, 1)}) {
        uiCam->node().angles = ahead + vec3(aside * pixel / 4.f, 0);
        auto photo = stillWanted ? Film->photograph() : std::nullopt;
        if (!photo) break;
        icon.add(*photo);
        co_await endOfFrame();
    }
    if (stillWanted && icon.count > 0) store(icon.picture());
    CreateFinished = true;
    co_await endOfFrame();
    node().destroy();
}

/// An icon shows the car alone: a backdrop only lends it its light, if it has any.
void GameCarScreenImage::addBackdrop() {
    auto backdrop = createKingBackdrop(*SelfCar, tParent);
    for (Visible* scenery : backdrop ? backdrop->findAll<Visible>() : RefList<Visible>()) scenery->node().hide();
}

/// In the camera's own axes: as near as all of the car allows, and before the middle of what is seen.
void GameCarScreenImage::frameCar(const GameCarHandler& car) {
    constexpr float filled = 0.96f;
    quat turn = worldTurn(&uiCam->node());
    mat4 toView = glm::mat4_cast(glm::inverse(turn));
    float slope = std::tan(glm::radians(uiCam->fov / 2)) * filled;
    // Each point is seen from a cone behind it. These are the four sides of what all cones share, where z is 0.
    vec2 upper(1e9f), lower(-1e9f);
    for (CarModel* model : car.node().findAll<CarModel>()) {  // the car, and the parts on it
        const CarShape& shape = model->shape();
        for (const CarSection& section : shape.sections) {
            mat4 matrix = toView * worldMatrix(&model->node()) * section.rest;
            for (const CarVertex& vertex :
                 std::span(shape.vertices).subspan(section.firstVertex, section.vertexCount)) {
                vec3 point = matrix * vec4(vertex.position, 1);
                upper = glm::min(upper, vec2(point) + slope * point.z);
                lower = glm::max(lower, vec2(point) - slope * point.z);
            }
        }
    }
    vec2 depth = (upper - lower) / (2 * slope);
    setWorldPosition(&uiCam->node(), turn * vec3((upper + lower) / 2.f, std::min(depth.x, depth.y)));
}

void GameCarScreenImage::store(const Picture& icon) const {
    std::string name = CarScreenImageName(*SelfCar);
    if (!savedFiles().write(name, icon.toPng() + CarStock::iconMark()))
        return logs::error(name + " could not be written: the car keeps its old icon");
    CarStock::iconStoredAc(name);
    if (SelfCar->BuyCarNum > 0) ZubEvents::SaveDataAc(name, name, &icon);
}

void showCarIcon(Image* image, const CarData& car) {
    const CarKingGld* king = CarKingGld::find(car.Type, car.TrumpIndex);
    image->picture = king ? nullptr : GameCarScreenImage::LoadSprite(car);
    image->sprite = king ? king->GetIcon() : "cars/ico_" + car.Type;
    bool awaitsIcon = !king && !image->picture;
    auto awaited = awaitsIcon ? image->node().findOrAdd<AwaitedIcon>() : image->node().find<AwaitedIcon>();
    if (awaited) awaited->file = awaitsIcon ? CarStock::iconFile(car) : "";
}
