#pragma once
#include "car/car_part.h"
#include "car/engine_bay.h"
#include "car/paint_handler.h"
#include "car/rust_creater.h"
#include "core/cars/car_data.h"
#include "engine/engine.h"
#include "engine/space/camera.h"

/// The 3D car of a car record: its parts, its colour, and the damage of every operation that is still to do.
/// One template and the type's model file serve all cars; see docs/cars.md.
///     auto car = GameCarHandler::Create(stand);
///     car->InitCar(record, false, 64);
///     co_await car->built();
/// The nose points along +x of this component's node. It never saves the record.
class GameCarHandler : public Component {
public:
    static inline Ref<GameCarHandler> CurCarHandler;  ///< the car that is being worked on; its room sets it

    /// An empty car below `pParent`, or in the scene. The distant form has fewer triangles and no engine bay.
    static Ref<GameCarHandler> Create(Node* pParent, CarForm form = CarForm::fine);

    /// Once for each car. All nodes are there when it returns; the look is complete some frames later.
    /// A small texture is for cars that are only looked at: 512 is good from a few metres, less for icons.
    void InitCar(CarPtr pData, bool pUseSmallTex, int pSmallSize);
    bool Inited() const { return m_Inited; }
    Wait built();            ///< until `Inited`, or until the car is gone
    Event<> InitFinishedAc;  ///< once, after `Inited` turned true

    CarPtr SelfData;
    const CarConfiguration* SelfConfig = nullptr;  ///< null for a type that the tables do not know
    bool isHumanPowered() const { return SelfConfig && SelfConfig->CarType == 2; }
    const CarShape& Shape() const { return model->shape(); }  ///< sizes in the frame of `CarModelRoot`, nose to +z

    // Nodes. Whatever is done to them shows. All but the body may be missing.
    BIND(Node, CarModelRoot, CarShadow, FinishedParticle);
    Ref<Node> CarBodyRoot, CarWheelRoot, CarLightModel;
    Ref<Node> ModBody, ModHood, ModWindow, ModShelf, ModBumper, ModInside, ModBumperInside;
    Ref<ComPaintHandler> PaintHandlerBody, PaintHandlerHood, PaintHandlerWindow, PaintHandlerShelf, PaintHandlerBumper;

    // Repairs on the skin. `pType` is Bubble, Water, Rust or Scratch.
    SETTING(float, BubbleFinishLimit, 0.9f);  ///< the treated share at which foaming counts as done
    SETTING(float, WaterFinishLimit, 0.9f);
    /// The nearest surface along a ray of the world. What is taken off or open is not in the way.
    std::optional<CarHit> raycast(const Ray& ray, float length = 100) const { return model->cast(ray, length); }
    /// Works along the line between two hits (the same twice for a dab): lays foam, rinses foam and dirt away, grinds
    /// rust off the scratches below it, or sprays over those. `strength` is the share of the rest that one call does.
    void treat(OpeType pType, const CarHit& from, const CarHit& to, float pRadius = 0.25f, float strength = 1);
    /// From 0 to 1, exact at once. Foam and water: the mean of all surfaces. Rust and scratches: of what was there at
    /// first, and 1 when there was nothing.
    float treatedShare(OpeType pType) const;
    bool isWashed(OpeType pType, const CarHit& hit) const;  ///< foamed or rinsed there; so is what takes no foam
    void finishTreatment(OpeType pType);                    ///< does the rest
    Ref<CarRustCreater> RustCreater, ScratchCreater;  ///< null unless that operation was open when the car was built

    // Dents, by position 0 to 2; their depth is a blend shape of `PaintHandlerBody`.
    RefList<Node> dentAnchors;  ///< at the bottom of each dent; +x points out of the panel
    RefList<Camera> dentViews;  ///< stored views of them

    void ForceFinishedAll();  ///< marks every operation of the record finished, and looks it

    // The engine bay.
    void InitEngine();  ///< adds it, once; a car without a combustion engine has none
    Ref<GameOpeEngineHandler> EngineHandler;
    Ref<Node> EngineRootModel;
    /// Shows the bay while the hood is open. A later call cancels the motion and its `pAc`.
    Tween SetCoverOpen(bool pOpen, std::function<void()> pAc = {});

    // Wheels: front left, front right, rear left, rear right. +x of each root points out of the car. The first child
    // of a hub root is the wheel; its hidden child "Car_Nail_Group" holds nails (old wheel) or seats with a nail each.
    RefList<Node> WheelRoteRoot, CreateRoot_WheelHub, CreateRoot_WheelTyre;
    void spinWheels(float degrees);   ///< from rest; positive as when rolling forwards
    void steerWheels(float degrees);  ///< the front ones, to the right
    void fitWheel(int pIndex);        ///< a whole wheel with the car's hub part, in place of what was there

    // Refit parts. A part without a model leaves its root empty; a hub without one is the car's own.
    Ref<Node> CreateRoot_Cover, CreateRoot_Empennage, CreateRoot_Bumper, CreateRoot_Decal, CreateRoot_Engine, GasParent;
    RefList<Node> CreateRoot_GasRoots;
    /// Empties the root first. Where "_Refit/TYPE/Refit_ID" is no file, "_Refit/Refit_ID" is fitted to this car.
    void AddModel(const std::string& pModel, Node* pParent);
    void InitWheelHubModel(const PartPtr& pData);
    void InitGasParticles(const PartPtr& pData);
    void SetGasTailEnable(bool pEnable);
    void shineBrakeLamps(bool on);  ///< also on the paint around them; only the form for the race does
    void SetOutlookByData(const std::string& pGroup);  ///< fits what the record holds in that group

    // Suspension. Values are thousandths of these ranges.
    SETTING(vec2, VecBodyHeight, vec2(-0.06f, 0.06f));
    SETTING(vec2, VecWheelWide, vec2(-0.1f, 0.1f));
    SETTING(vec2, VecWheelEulr, vec2(-10, 10));
    void SetCarSuspension(bool pBody, bool pWheelWide,
                          bool pWheelEulr);  ///< from the record; fills what is unset there
    void SetBodyHeight(float pPercent);
    void SetWheelWide(float pPercent);
    void SetWheelEulr(float pPercent);

    // Colour and decals; a king car keeps its own.
    void InitCarColor(const PartPtr& pData = nullptr);  ///< none: the record's colour part
    void paintBody(const CarFinish& finish);            ///< any colour, also on the parts that follow it
    vec3 bodyColour() const { return bodyFinish.colour; }
    void InitDecals(const PartPtr& pData = nullptr);  ///< sticks on what the model in `CreateRoot_Decal` holds
    void CleanDecals();
    void prepareParts();  ///< where parts will be tried on: else each one reads their file anew
    SETTING(vec3, DecalPosOffset);
    SETTING(float, DecalEulrOffset);
    SETTING(float, DecalScaleOffset);

    void onLateFrame() override;

private:
    Routine PrepareCar();
    void buildModel();
    void showBay(bool shown);
    void dressAsKing();
    void paintParts();
    void prepareLivery();
    void prepareBonnetLivery();  ///< decals run on over a bought bonnet
    void wearLivery();
    RefList<CarModel> boughtBonnet() const;
    void placeDentAnchors();
    PartPtr fittedPart(PartType type) const;

    OpePtr openOperation(OpeType type) const;  ///< the last of that type, unless all are finished
    void preparePaint();
    int framesForDamage() const;
    void showDamage();
    Ref<CarRustCreater> Stamp(OpeType type);
    SurfaceSet washedSurfaces() const;

    void InitCarPart();
    void createPartRoots();
    void createWheelRoots();
    void fitPart(const PartPtr& part);
    void fitPartModel(const PartPtr& part, Node* root);
    Ref<Node> createPart(const std::string& path, Node* parent);
    void showFactoryPieces();
    void coatParts();
    void gildOwnParts();
    void buildWheel(int index, const std::string& hubModel);

    Ref<CarModel> model;
    std::vector<Ref<CarPart>> parts;
    std::vector<std::pair<Ref<Node>, Ref<Node>>> factoryPieces;  ///< each with the root whose part takes its place
    std::vector<std::pair<Ref<Node>, size_t>> stillOnWheels;     ///< calipers and flat tyres, each with its wheel
    std::vector<Sticker> stickersOnTop;
    std::shared_ptr<const Model> ownParts;  ///< held, so that trying parts on reads it once
    CarForm form = CarForm::fine;
    bool gilded = false;
    vec4 filmOnParts{0};
    CarFinish bodyFinish;
    int paintWidth = 0;
    int rustAtFirst = 0, scratchAtFirst = 0;  ///< texels
    std::vector<Ref<Node>> brakes;
    float wheelSpin = 0, wheelCamber = 0;  ///< degrees
    bool m_Inited = false;
};
