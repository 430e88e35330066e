/*
 * Fits widgets to the screen, to each other and to pages. One component turns the safe area into
 * margins, one copies a size to another widget, and one moves a scroll view page by page. The last
 * needs InitScroll first: until then its other entry points do nothing.
 */
#include "framework/widgets/fitting.h"
#include "config/platform_config.h"
#include "engine/core/missing.h"
#include <algorithm>
#include <map>

COMPONENT(ZubIphoneXAdaptor);
COMPONENT(ComRectTransAdjust);
COMPONENT(ZubScrollRectHelper);
COMPONENT(ZubUiMarkRaycast);

bool fromText(const std::string& text, FitMode& value) {
    using enum FitMode;
    static const std::map<std::string, FitMode> flags = {
        {"Left", Left}, {"Right", Right}, {"Top", Top}, {"Bottom", Bottom}, {"All", All}};
    std::vector<std::string> names;
    fromText(text, names);
    int sum = 0;
    for (auto& name : names) {
        // One unknown name rejects the whole text and leaves `value` as it was.
        if (!flags.contains(name)) return false;
        sum |= int(flags.at(name));
    }
    value = FitMode(sum);
    return true;
}

void ZubIphoneXAdaptor::Refresh() {
    if (GetSafeArea() != LastSafeArea) ApplySafeArea(GetSafeArea());
}

glm::vec4 ZubIphoneXAdaptor::GetSafeArea() {
    auto& [pixels, size, safe, scale] = ui::screen();
    // The area is in pixels: left, bottom, width, height. Development builds and Android do not
    // ask for the screen's insets but judge by its shape.
    if (!developmentBuild && PlatformConfig::Instance().Device != DeviceType::Android)
        return glm::vec4(safe.left, safe.bottom, size - safe.both()) * scale;
    bool isLong = std::max(pixels.x, pixels.y) / std::min(pixels.x, pixels.y) > SAFE_AREA_ASPECT;
    // The table holds shares of the screen, upright at 0 and lying at 1, so both halves are
    // multiplied by the pixels.
    return (isLong ? NSA_iPhoneX[pixels.x > pixels.y] : glm::vec4(0, 0, 1, 1)) * glm::vec4(pixels, pixels);
}

void ZubIphoneXAdaptor::ApplySafeArea(glm::vec4 r) {
    // Kept in pixels, before the division, because Refresh compares it with an area in pixels.
    LastSafeArea = r;
    r /= ui::screen().scale;
    Insets& margin = node().find<Widget>()->margin;
    if (MatchFitMode(FitMode::Left)) margin.left = r.x;
    // On a screen 1000 wide, an area from 40 with a width of 920 leaves 40 at the right.
    if (MatchFitMode(FitMode::Right)) margin.right = ui::screen().size.x - r.x - r.z;
    if (MatchFitMode(FitMode::Top)) margin.top = ui::screen().size.y - r.y - r.w;
    if (MatchFitMode(FitMode::Bottom)) margin.bottom = r.y;
}

bool fromText(const std::string& text, AdjustAxis& value) {
    using enum AdjustAxis;
    static const std::map<std::string, AdjustAxis> axes = {
        {"None", None}, {"Width", Width}, {"Height", Height}, {"All", All}};
    if (axes.contains(text)) value = axes.at(text);
    return axes.contains(text);
}

void ComRectTransAdjust::onLateFrame() {
    vec2 own = ui::sizeOf(&node());
    // Acts only when its own size has changed. Without a target the size is not noted, so a target
    // set later is still served.
    if (!TartgetRect || std::exchange(knownSize, own) == own) return;
    vec2 size = (FromRect ? ui::sizeOf(&FromRect->node()) : own) + SizeOffset;
    if (AdjustType == AdjustAxis::Width || AdjustType == AdjustAxis::All) TartgetRect->w = size.x;
    if (AdjustType == AdjustAxis::Height || AdjustType == AdjustAxis::All) TartgetRect->h = size.y;
}

void ZubScrollRectHelper::InitScroll(int pIndex) {
    scrollRect = node().find<Slides>();
    scrollRect->snaps = true;  // so that the first and the last page can reach the middle
    ui::layout();
    maxIndex = scrollRect->pages() - 1;
    curIndex = pIndex;
    CalculatePos();
    // Sets both the place and the goal, so the first page appears without a glide.
    scrollRect->scrollTo(scrollRect->scrolled = curPos);
}

void ZubScrollRectHelper::CalculatePos() {
    curPos = scrollRect->stopOf(curIndex);
    curItemChangeAc(curIndex);
}

void ZubScrollRectHelper::MovePos(int pIndex) {
    if (!scrollRect) return;
    // `pIndex` is a number of steps, not a page: from 3 of 0 to 4, a step of 2 ends at 4. The
    // inner max keeps the range valid when there are no pages.
    curIndex = std::clamp(curIndex + pIndex, 0, std::max(0, maxIndex));
    CalculatePos();
    glide();
}

void ZubScrollRectHelper::onDragEnd(const Pointer&) {
    constexpr float nearEnoughSquared = 1000;
    if (!scrollRect) return;
    scrollRect->inertia = false;
    glide();
    float way = scrollRect->stopOf(scrollRect->page()) - scrollRect->scrolled;
    // Within about 31 units of a page's stop that page becomes the current one. Further off,
    // `curPos` is unchanged and the view glides back to the page it had.
    if (way * way >= nearEnoughSquared) return;
    curIndex = scrollRect->page();
    CalculatePos();
}

void ZubScrollRectHelper::glide() {
    checkSpeed = true;
    glidingAt = scrollRect->scrolled;
}

void ZubScrollRectHelper::onFrame() {
    constexpr float sharePerSecond = 10, arrivedSquared = 0.00005f;
    if (!checkSpeed || !scrollRect) return;
    // Covers a share of the rest in each frame, a fifth at 0.02 s. The cap at 1 keeps a long frame
    // from overshooting.
    glidingAt += (curPos - glidingAt) * std::min(world().clocks.frame * sharePerSecond, 1.f);
    checkSpeed = (curPos - glidingAt) * (curPos - glidingAt) >= arrivedSquared;
    // The last step lands on the stop exactly.
    scrollRect->scrollTo(checkSpeed ? glidingAt : curPos);
}
