#pragma once
#include "engine/draw/film.h"
#include "engine/draw/rehearsal.h"
#include "engine/draw/stage.h"

/// Draws all that stands in space: the main camera's view and the pictures of studios.
class SpaceDrawer {
public:
    SpaceDrawer();
    ~SpaceDrawer();
    void resize(int width, int height) { stage.resize(width, height); }

    /// Brings `picture()` up to date and returns the parts that changed; see `Stage::draw`.
    std::vector<Area> draw(bool settle, float movingScale);
    bool viewMoved() const { return stage.viewMoved(); }
    /// The same for the live pictures of studios; only for the ones in `use`. The others get ready, a step a frame.
    void film(const std::function<bool(const Sprite&)>& inUse, bool settle);
    const Target& picture() const { return stage.picture; }

private:
    /// It lasts as long as its sprite, so an image may still fade out when the studio is gone.
    struct LiveFilm {
        std::weak_ptr<Sprite> sprite;
        std::unique_ptr<Film> film;
        std::optional<Rehearsal> rehearsal;  ///< until its first picture
    };
    LiveFilm& liveFilmOf(const Studio& studio);
    Picture photograph(const Studio& studio);

    Scenery scenery;
    Stage stage;
    std::map<unsigned, LiveFilm> films;  ///< by the id of the sprite
};
