/*
 * Finds walking paths on level ground with Recast and Detour. The first `path` of a mesh builds
 * its `Ground`: the areas below the node become rectangles, these mark cells of a grid, and the
 * cells are joined to polygons that fill a Detour mesh. A step that fails throws, which leaves a
 * `Ground` that answers with no corners. Questions go through the node's frame and back, so the
 * ground may move after it was built.
 */
#include "engine/space/walk.h"
#include "engine/core/log.h"
#include "engine/space/pose.h"
#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>
#include <algorithm>
#include <array>
#include <cmath>

COMPONENT(WalkArea);
COMPONENT(NavigationMesh);

namespace {
constexpr float cellHeight = 0.05f;      // metres
constexpr int headroom = 40, climb = 6;  // cells of that height
constexpr int mostCornersOfPolygon = 6, mostPolygonsOfPath = 512;

struct Rectangle {
    std::array<vec3, 4> corners;
    bool blocked;
};

void require(bool done, const char* what) {
    if (!done) throw std::runtime_error(what);
}

// Leaves out areas that are not shown. The corners go round the outline in order, as the triangles
// and the cut polygon need them.
std::vector<Rectangle> rectanglesBelow(const Node& root) {
    std::vector<Rectangle> all;
    for (const WalkArea* area : root.findAll<WalkArea>()) {
        auto corner = [&](float x, float z) {
            return toLocal(&root, toWorld(&area->node(), vec3(x * area->size.x, 0, z * area->size.y) / 2.0f));
        };
        if (area->node().shown())
            all.push_back({{corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1)}, area->blocked});
    }
    return all;
}

/// Lays the rectangles on a grid, and takes away what is blocked or too near an edge.
void markWalkableCells(rcContext& context, const std::vector<Rectangle>& rectangles, const Bounds& bounds, float cell,
                       float clearance, rcCompactHeightfield& cells) {
    constexpr float mostCells = 4e6;
    // `cell > 0` comes first so that nothing is divided by zero. At 0.2 metres a cell the limit is
    // 160,000 square metres, such as 400 by 400.
    require(cell > 0 && bounds.size().x * bounds.size().z / (cell * cell) < mostCells, "its cell is too small");
    int width = 0, depth = 0;
    rcCalcGridSize(&bounds.low.x, &bounds.high.x, cell, &width, &depth);
    rcHeightfield field;
    require(rcCreateHeightfield(&context, field, width, depth, &bounds.low.x, &bounds.high.x, cell, cellHeight),
            "it has no grid");
    for (auto& [corners, blocked] : rectangles)
        for (int half = 1; half <= 2 && !blocked; ++half)
            rcRasterizeTriangle(&context, &corners[0].x, &corners[half].x, &corners[half + 1].x, RC_WALKABLE_AREA,
                                field, climb);
    require(rcBuildCompactHeightfield(&context, headroom, climb, field, cells), "its grid cannot be packed");
    // Holes are cut after all open rectangles are in, so the order of the areas does not matter,
    // and before the edges are cleared, so paths keep their distance from holes too.
    for (auto& [corners, blocked] : rectangles)
        if (blocked) rcMarkConvexPolyArea(&context, &corners[0].x, 4, bounds.low.y, bounds.high.y, RC_NULL_AREA, cells);
    // Rounded up to whole cells: 0.5 metres with cells of 0.2 are 2.5, so 3 cells are taken away.
    require(rcErodeWalkableArea(&context, int(std::ceil(clearance / cell)), cells), "its edges cannot be cleared");
}

void joinToPolygons(rcContext& context, rcCompactHeightfield& cells, rcPolyMesh& polygons) {
    constexpr float roughness = 1.3f;  // cells by which an outline may stray
    rcContourSet outlines;
    // The order is fixed: regions grow from the distance field, outlines follow regions, polygons
    // fill outlines. The first failure ends the chain.
    require(rcBuildDistanceField(&context, cells) && rcBuildRegions(&context, cells, 0, 0, 400) &&
                rcBuildContours(&context, cells, roughness, 0, outlines) &&
                rcBuildPolyMesh(&context, outlines, mostCornersOfPolygon, polygons),
            "its outlines cannot be traced");
    require(polygons.npolys > 0, "nothing is wider than its clearance");
    std::fill_n(polygons.flags, polygons.npolys, 1);  // queries skip polygons without any flag
}

void fillMesh(const rcPolyMesh& polygons, dtNavMesh& mesh) {
    dtNavMeshCreateParams parts{.verts = polygons.verts,
                                .vertCount = polygons.nverts,
                                .polys = polygons.polys,
                                .polyFlags = polygons.flags,
                                .polyAreas = polygons.areas,
                                .polyCount = polygons.npolys,
                                .nvp = polygons.nvp,
                                .cs = polygons.cs,
                                .ch = polygons.ch};
    std::ranges::copy(polygons.bmin, parts.bmin);
    std::ranges::copy(polygons.bmax, parts.bmax);
    // Detour allocates this block. With DT_TILE_FREE_DATA the mesh owns it and frees it, so it is
    // not freed here.
    unsigned char* data = nullptr;
    int size = 0;
    require(dtCreateNavMeshData(&parts, &data, &size) && dtStatusSucceed(mesh.init(data, size, DT_TILE_FREE_DATA)),
            "it has too many corners");
}
}

/// All in the frame of the mesh's node.
class NavigationMesh::Ground {
public:
    // Catches the failure so that the owner keeps this unusable ground: it is logged once, and
    // later questions do not build again.
    explicit Ground(const NavigationMesh& owner) {
        try {
            build(rectanglesBelow(owner.node()), owner.cell, owner.clearance);
            usable = true;
        } catch (const std::runtime_error& error) {
            logs::error("the NavigationMesh " + owner.node().path() + " finds no paths: " + error.what());
        }
    }

    /// From the ground nearest to the one point to that nearest to the other.
    std::vector<vec3> corners(vec3 from, vec3 to) const {
        if (!usable) return {};
        // `snap` also moves `from` and `to` onto the ground, and the calls below need these moved
        // points.
        dtPolyRef first = snap(from), last = snap(to), polygons[mostPolygonsOfPath];
        int polygonCount = 0, cornerCount = 0;
        query.findPath(first, last, &from.x, &to.x, &everywhere, polygons, &polygonCount, mostPolygonsOfPath);
        // When the goal is cut off, Detour gives the way to the nearest polygon it could reach, so
        // the last one has to be the goal's.
        if (polygonCount == 0 || polygons[polygonCount - 1] != last) return {};
        std::vector<vec3> found(polygonCount + 2);
        query.findStraightPath(&from.x, &to.x, polygons, polygonCount, &found[0].x, nullptr, nullptr, &cornerCount,
                               int(found.size()));
        found.resize(cornerCount);
        for (vec3& corner : found) corner.y -= cellHeight;  // the grid's floor is the top of its cell
        return found;
    }

private:
    void build(const std::vector<Rectangle>& rectangles, float cell, float clearance) {
        require(!rectangles.empty(), "there is no WalkArea below it");
        for (auto& rectangle : rectangles)
            for (vec3 corner : rectangle.corners) bounds.add(corner);
        // Level rectangles at one height would span no height at all, so a metre is added above
        // and below, and a cell at each side.
        bounds = {bounds.low - vec3(cell, 1, cell), bounds.high + vec3(cell, 1, cell)};
        rcContext context(false);
        rcCompactHeightfield cells;
        rcPolyMesh polygons;
        markWalkableCells(context, rectangles, bounds, cell, clearance, cells);
        joinToPolygons(context, cells, polygons);
        fillMesh(polygons, mesh);
        query.init(&mesh, 4 * mostPolygonsOfPath);
    }

    dtPolyRef snap(vec3& point) const {
        // `reach` is half the box that is searched, enough to hold all the ground from wherever
        // the point lies. With ground from -5 to 5 and a point at 30 it is 10 + 30 = 40, which
        // covers -10 to 70.
        vec3 wanted = point, reach = bounds.size() + glm::abs(point - bounds.middle());
        dtPolyRef polygon = 0;
        query.findNearestPoly(&wanted.x, &reach.x, &everywhere, &polygon, &point.x);
        return polygon;
    }

    Bounds bounds;
    dtNavMesh mesh;
    dtNavMeshQuery query;
    dtQueryFilter everywhere;
    bool usable = false;
};

std::vector<vec3> NavigationMesh::path(vec3 from, vec3 to) {
    // Kept from then on: areas, `cell` or `clearance` changed later have no effect on it.
    if (!ground) ground = std::make_shared<Ground>(*this);
    std::vector<vec3> corners = ground->corners(toLocal(&node(), from), toLocal(&node(), to));
    if (corners.empty()) return {};
    // A corner right beside an end would only make a walker twitch.
    auto isAtAnEnd = [&](vec3 corner) {
        auto isNear = [&](vec3 end) { return std::hypot(corner.x - end.x, corner.z - end.z) < cell; };
        return isNear(from) || isNear(to);
    };
    // To the world first, since `from` and `to` are given there. The snapped ends are among the
    // corners: one close to a given end is dropped, one further off stays as the point where the
    // way meets the ground.
    for (vec3& corner : corners) corner = toWorld(&node(), corner);
    std::erase_if(corners, isAtAnEnd);
    corners.insert(corners.begin(), from);
    corners.push_back(to);
    return corners;
}

std::vector<vec3> findWay(vec3 from, vec3 to) {
    auto& meshes = NavigationMesh::all();
    // Searches from the back of the list. When the mesh it finds has no way, older ones are not
    // asked.
    auto newest = std::find_if(meshes.rbegin(), meshes.rend(), [](auto* mesh) { return mesh->active(); });
    return newest == meshes.rend() ? std::vector<vec3>() : (*newest)->path(from, to);
}
