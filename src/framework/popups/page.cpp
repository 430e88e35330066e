#include "framework/widgets/ui_layer.h"

namespace {
/// Keeps the bars of the main screen above the popups for as long as its widget can be seen.
class KeepsTopBar : public Component {
public:
    void onShow() override { topBar.raise(); }
    void onLateFrame() override {
        if (node().find<Widget>()->alpha > 0) topBar.raise();
        else topBar.lower();
    }
    void onHide() override { topBar.lower(); }

private:
    RaisedLayer topBar;
};
COMPONENT(KeepsTopBar);
}
