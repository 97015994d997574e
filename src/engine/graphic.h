#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/math.h"
#include "engine/node.h"

namespace cr {

/// Pixels on the graphics card (or only their size, where nothing is drawn).
class Texture {
public:
    virtual ~Texture() = default;
    int width = 0, height = 0;
};
using TexturePtr = std::shared_ptr<Texture>;

/// A named piece of a texture.
struct Sprite {
    std::string name;
    TexturePtr texture;
    Rect uv{0, 0, 1, 1};    ///< in the texture, 0 to 1; y = 0 is the picture's lower edge
    Vec2 size{0};           ///< design pixels
    Vec4 border{0};         ///< left, top, right, bottom of a nine-slice, design pixels
    bool fades = false;     ///< clear all around
    Rect hole{0, 0, 0, 0};  ///< where it is clear, from 0 to 1: most of a frame
};
using SpritePtr = std::shared_ptr<const Sprite>;

struct Vertex {
    Vec3 position;
    Vec2 uv;
    uint32_t color;  ///< Color::Pack
};

/// Triangles of one graphic, in its node's local space.
struct Mesh {
    std::vector<Vertex> vertices;
    std::vector<uint16_t> indices;

    void Clear() {
        vertices.clear();
        indices.clear();
    }
    void AddQuad(Rect place, Rect uv, Color color);
    /// Any four corners: lower left, upper left, upper right, lower right.
    void AddQuad(const Vec3 (&corners)[4], Rect uv, Color color);
};

enum class eBlend { eNormal, eAdd, eMultiply };

/// Anything drawn in the tree. Its triangles are made again only after SetDirty.
class Graphic : public Component {
public:
    Graphic() { mDrawPart = eGraphic; }
    Graphic(const Graphic& o);

    Color GetColor() const { return mColor; }
    void SetColor(Color c);
    void SetAlpha(float a) { SetColor(mColor.WithAlpha(a)); }
    bool TakesTouches() const { return mTakesTouches; }
    void SetTakesTouches(bool on) { mTakesTouches = on; }
    void SetBlend(eBlend b);
    /// It hides all behind it, to its edges: nothing needs mixing, which halves its price where the processor draws.
    void SetSolid(bool on) { mSolid = on; }

    /// The element's own looks, beside its colour: grey, a multiplied colour, exempt from the global dimming.
    bool IsGrey() const { return mGrey; }
    void SetGrey(bool on);
    Color GetTint() const { return mTint; }
    void SetTint(Color c);
    bool IsUndimmed() const { return mUndimmed; }
    void SetUndimmed(bool on);

    /// Belongs to the front: gone, and out of reach for touches, while its node shows the camera its back. A card is
    /// an Image with a back picture (SetBack) and, below it, its marks as graphics of the front only; turning the card
    /// by more than 90 degrees about x or y does the rest. In templates: `front = true`, beside `back` for the card.
    void SetFrontOnly(bool on);
    bool IsHidden() const { return mFrontOnly && mTurned; }  ///< for that reason, as last drawn

    /// Fills the empty mesh with triangles, coloured with mColor; the renderer adds place, opacity, tint, grey and
    /// dimming.
    virtual void Build(Mesh& mesh) = 0;
    virtual TexturePtr GetTexture() const = 0;       ///< none: plain colour
    virtual bool HasEdges() const { return false; }  ///< of its own, which Build softens by mSoft
    /// Whether a point of the local plane is on it.
    virtual bool Hits(Vec2 local) const;

    void SetDirty() { mDirty = true; }  ///< triangles or texture changed
    void OnResize() override { SetDirty(); }
    void OnEnable() override;
    void OnDisable() override;

protected:
    Color mColor, mTint;
    bool mTakesTouches = true, mGrey = false, mUndimmed = false, mFrontOnly = false;
    eBlend mBlend = eBlend::eNormal;
    bool mTwoSided = false;  ///< built again whenever it turns its other side to the camera
    bool mTurned = false;    ///< it shows its back
    bool mSolid = false;
    bool mModel = false;  ///< a mesh with edges in its midst, which only several samples a pixel smooth
    /// How wide a pixel of the screen is here, across the upright edges and the others; 0: they lie between pixels.
    Vec2 mSoft{0};
    bool mSharp = false;  ///< made in screen pixels: drawn from a whole one on, unless scaled or turned

private:
    friend class DrawTree;
    Mesh mMesh;
    Vec2 mCorner{0};  ///< of the rectangle that it was built for
    bool mDirty = true, mRecolored = false;
};

/// Fades and blocks a whole subtree; nested ones multiply.
class OpacityGroup : public Component {
public:
    OpacityGroup() { mDrawPart = eOpacity; }
    float GetAlpha() const { return mAlpha; }
    void SetAlpha(float a) { mAlpha = a; }
    bool TakesTouches() const { return mTakesTouches; }  ///< off: touches fall through the subtree
    void SetTakesTouches(bool on) { mTakesTouches = on; }
    bool IsInteractive() const { return mInteractive; }  ///< off: buttons and the like below do not respond
    void SetInteractive(bool on) { mInteractive = on; }
    void OnEnable() override;
    void OnDisable() override;

private:
    float mAlpha = 1;
    bool mTakesTouches = true, mInteractive = true;
};

/// Shows of its children only what lies inside its node's rectangle, or the circle within.
class Mask : public Component {
public:
    enum eShape { eRectangle, eCircle };
    Mask() { mDrawPart = eMask; }
    eShape GetShape() const { return mShape; }
    void SetShape(eShape s) { mShape = s; }
    /// How far from the lower (x) and the upper edge (y) the children begin to fade.
    Vec2 GetFade() const { return mFade; }
    void SetFade(Vec2 f) { mFade = f; }
    void OnEnable() override;
    void OnDisable() override;

private:
    eShape mShape = eRectangle;
    Vec2 mFade{0};
};

}  // namespace cr
