#include "engine/space/space.h"
#include "engine/test/driver.h"
#include "support/near.h"

namespace {
class BayUser : public Component {
public:
    BIND(Node, Clip_001, Marker);
    BIND(Surface, Engine_Cover_Oil, ElectricProgress);
};
COMPONENT(BayUser);

constexpr const char* bayPath = "models/parts/engine_bay";
}

TEST(Model, ItsNodesAreBoundByNameAndTakeWhatTheTemplateWrites) {
    TestGame game;
    game.addFile("Bay.xml", R"(<BayUser><Prop model="models/parts/engine_bay" at="0 10 0">
        <node name="Engine_Cover_Oil" code="MeshCollider"><node name="Marker"/></node>
        <Surface name="ElectricProgress" colour="#FF0000"/></Prop></BayUser>)");
    auto user = create<BayUser>("Bay");
    const Model& file = user->node().findBelow<Prop>()->file();
    EXPECT_TRUE(near(worldPosition(user->Clip_001), file.find("Clip_001")->at + vec3(0, 10, 0)));
    EXPECT_EQ(user->ElectricProgress->shownColour(), vec4(1, 0, 0, 1));
    // The template's ElectricProgress has to settle on the model's own node; a node made beside it
    // would put this count one too high.
    EXPECT_EQ(std::ssize(user->node().findAll<Surface>()),
              std::ranges::count_if(file.nodes, [](const ModelNode& part) { return part.meshCount > 0; }));

    // The ray starts 1 above the marker and looks down, so a hit at distance 1 lies at the
    // marker's own height.
    auto hit = castRay({worldPosition(user->Marker) + vec3(0, 1, 0), {0, -1, 0}});
    ASSERT_TRUE(hit);
    EXPECT_EQ(&hit->collider->node(), &user->Engine_Cover_Oil->node());
    EXPECT_NEAR(hit->distance, 1, 0.1);
}

TEST(Model, IsSharedAndGoesWithItsLastUser) {
    TestGame game;
    auto first = Prop::create(bayPath, &world().scene()), second = Prop::create(bayPath, &world().scene());
    EXPECT_EQ(&first->file(), &second->file());
    // A weak pointer does not keep the model alive, and neither may first and second, which are
    // still in scope at the end.
    std::weak_ptr<const Model> watched = loadModel(bayPath);
    world().scene().destroyChildren();
    game.frames();
    EXPECT_TRUE(watched.expired());
}

TEST(Model, AMissingOrDamagedFileGivesOneMessageAndAStandIn) {
    TestGame game;
    std::string whole;
    ASSERT_TRUE(resources().read(std::string(bayPath) + ".glb", whole));
    // Both replacements keep the length of the text, so the sizes stored in the GLB file stay
    // right and the JSON alone is wrong.
    auto replaced = [&](const std::string& from, const std::string& to) {
        return std::string(whole).replace(whole.find(from), from.size(), to);
    };
    const std::pair<std::string, std::string> files[] = {{"empty", ""},
                                                         {"text", "this is no model, though it is long enough"},
                                                         {"cut", whole.substr(0, whole.size() / 2)},
                                                         {"garbled", replaced("\"meshes\"", "{meshes\"")},
                                                         {"pointless", replaced("\"POSITION\"", "\"POSITIOM\"")}};
    for (auto& [name, bytes] : files) game.addFile(name + ".glb", bytes);
    for (std::string name : {"missing", "empty", "text", "cut", "garbled", "pointless"}) {
        logs::Capture log;
        loadModel(name);
        auto prop = Prop::create(name, &world().scene());
        EXPECT_TRUE(prop->file().standIn && prop->node().findBelow<Surface>()) << name;
        EXPECT_TRUE(log.has(name + ".glb"));
        EXPECT_EQ(std::count(log.text.begin(), log.text.end(), '\n'), 1) << log.text;
    }
    EXPECT_EQ(game.faults(), 0);
}

TEST(Model, EveryFormFacesOutwards) {
    for (Form form :
         {Form::box, Form::sphere, Form::cylinder, Form::cone, Form::tube, Form::beam, Form::quad, Form::plane}) {
        ModelMesh mesh = meshOf(form, {1, 2, 3});
        for (size_t i = 0; i < mesh.index.size(); i += 3) {
            vec3 a = mesh.pos[mesh.index[i]], b = mesh.pos[mesh.index[i + 1]], c = mesh.pos[mesh.index[i + 2]];
            // With c before b, corners a (0,0,0), b (0,1,0), c (1,0,0) must have a normal towards
            // +z. A triangle without area gives 0 and passes.
            ASSERT_GE(glm::dot(glm::cross(c - a, b - a), mesh.nor[mesh.index[i]]), -1e-6f) << "form " << int(form);
        }
    }
}
