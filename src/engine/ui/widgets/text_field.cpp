#include "engine/ui/widgets/text_field.h"
#include "engine/core/world.h"
#include "engine/ui/canvas/unicode.h"
#include <cmath>

COMPONENT(TextField);

static Ref<TextField> focus;

void TextField::edit() {
    if (editing()) return;
    leaveUnless(&node());
    focus = this;
    world().appQuit.add(this, &TextField::onHide);  // words stay also without the enter key
}

bool TextField::editing() const { return focus.get() == this; }

void TextField::leaveUnless(const Node* touched) {
    if (!focus || &focus->node() == touched) return;
    auto field = std::exchange(focus, nullptr);
    world().appQuit.remove(field.get(), &TextField::onHide);
    field->keepDraft();
    field->onEndEdit(field->value);
}

std::string TextField::with(const std::string& typed) const {
    static constexpr std::u32string_view inNumbers = U"0123456789-.";
    std::u32string characters = unicode::decode(value);
    for (char32_t code : unicode::decode(typed)) {
        bool allowed = numbers ? inNumbers.find(code) != inNumbers.npos : code >= U' ' && code != U'<';
        if (code == U'\b' && !characters.empty()) characters.pop_back();
        else if (allowed && int(characters.size()) < longest) characters += code;
    }
    return unicode::encode(characters);
}

void TextField::take(const std::string& typed) {
    const size_t end = typed.find('\n');
    const std::string before = std::exchange(value, with(typed.substr(0, end)));
    if (value != before) onChange(value);
    if (end != typed.npos) leaveUnless(nullptr);
}

void TextField::keepDraft() { take(std::exchange(draft, {})); }

void TextField::showValue() {
    Typed->text = with(draft);
    if (Empty) Empty->show(value.empty() && !editing());
    if (Caret) Caret->alpha = editing() && std::fmod(world().clocks.real, 1.0) < 0.6;
}

void TextField::onHide() {
    if (editing()) leaveUnless(nullptr);
}

void TextField::onPointerUp(const Pointer& pointer) {
    if (!pointer.cancelled) edit();
}

void ui::type(const std::string& typed) {
    world().input.push_back([typed] {
        if (focus) focus->take(typed);
    });
}

void ui::draft(const std::string& words) {
    world().input.push_back([words] {
        if (focus) focus->draft = words;
    });
}

TextField* ui::typing() { return focus.get(); }
