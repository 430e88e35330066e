#pragma once
#include "car/model/car_paint.h"
#include "car/model/livery.h"
#include "engine/space/visible.h"
#include <future>

/// Where a ray has met a car.
struct CarHit {
    vec3 point{0}, normal{0, 1, 0};  ///< in the world
    float distance = 0;
    CarSurface surface = CarSurface::none;  ///< none: the cabin, the underside, a nail
    vec3 rest{0};                           ///< the same place on the closed, whole car, where brushes work
};

/// The triangles of one car in the tree. Each section of its shape follows a node: whoever moves, hides, re-parents or
/// destroys that node does so to what is drawn and to what rays meet. Knows no car record.
class CarModel : public Visible {
public:
    struct Piece {
        Ref<Node> node;
        SectionLook look;
    };

    /// Makes "CarBodyRoot" with the nodes of the model below this one. Wheels come with `follow`.
    void build(std::shared_ptr<const CarShape> shape);
    bool built() const { return ownShape != nullptr; }
    const CarShape& shape() const { return *ownShape; }
    const std::vector<Piece>& pieces() const { return ownPieces; }  ///< one for each section

    /// Gives the sections of that name a new node below `parent`, and their first look.
    Ref<Node> follow(const std::string& section, Node* parent, const SectionLook& look = {});
    /// Changes the look of all sections that follow that node or one below it.
    void restyle(const Node* node, const std::function<void(SectionLook&, const CarSection&)>& change);
    void setFinish(const Node* node, const CarFinish& finish);  ///< of the sections that follow exactly this node
    void setColour(const CarFinish& finish);                    ///< of all sections that wear the car's colour
    void gild(const Node* node);                                ///< the bare metal on and below it
    /// From a piece's frame to the car's, wherever its node hangs now. None while it is hidden or gone.
    std::optional<mat4> placeOf(const Piece& piece) const;

    /// The nearest surface along a ray of the world. What is taken off, hidden or open is not in the way.
    std::optional<CarHit> cast(const Ray& ray, float length) const;

    /// Lets another thread make the paint layers. What comes out does not depend on when it ends.
    void preparePaint(int width, int dirtVariant);
    bool hasPaint() const { return layers || preparing.valid(); }
    CarPaint& paint();                                     ///< after `preparePaint`; waits for it if need be
    CarPaint* paintInUse() const { return layers.get(); }  ///< null until somebody has asked for `paint()`

    /// Lets another thread make a livery, as wide as the paint; the car wears it from `wearLivery` on.
    void prepareLivery(int width, std::vector<Sticker> stickers, float side = Livery::carSide);
    void wearLivery();  ///< what was prepared last; waits for it if need be
    void removeLivery();
    std::shared_ptr<const Livery> livery() const { return worn; }  ///< null: none

    Ref<Node> shadow;   ///< the car casts one while this is active
    float opacity = 1;  ///< below 1 what lies behind shows through, in a fine grain

private:
    std::shared_ptr<const CarShape> ownShape;
    std::vector<Piece> ownPieces;
    std::future<std::unique_ptr<CarPaint>> preparing;
    std::unique_ptr<CarPaint> layers;
    std::future<std::shared_ptr<const Livery>> comingLivery;
    std::shared_ptr<const Livery> worn;
};
