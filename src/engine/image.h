#pragma once
#include "engine/graphic.h"

namespace cr {

/// A sprite in its node's rectangle: plain, nine-slice, tiled or partly filled.
class Image : public Graphic {
public:
    enum eType { eSimple, eSliced, eTiled, eFilled };
    enum eFill { eHorizontal, eVertical, eRadial };
    const SpritePtr& GetSprite() const { return mSprite; }
    void SetSprite(SpritePtr s);  ///< none: a plain rectangle of the colour
    void SetSprite(std::string_view path);
    void SetNativeSize();
    eType GetType() const { return mType; }
    void SetType(eType t);
    void SetKeepAspect(bool on);
    /// Radial starts at the top; reversed counts from the other side or anticlockwise.
    void SetFillMethod(eFill method, bool reversed = false);
    float GetFill() const { return mFillAmount; }
    void SetFill(float amount);
    /// The card side: shown instead when the node is turned away from the camera.
    void SetBack(SpritePtr s);

    void Build(Mesh& mesh) override;
    TexturePtr GetTexture() const override;
    bool HasEdges() const override { return !mSprite || !mSprite->fades; }

private:
    SpritePtr mSprite, mBack;
    eType mType = eSimple;
    eFill mFillMethod = eHorizontal;
    bool mKeepAspect = false, mFillReversed = false;
    float mFillAmount = 1;
};

/// Any texture (a backdrop, a downloaded picture).
class RawImage : public Graphic {
public:
    void SetTexture(TexturePtr t);
    void Build(Mesh& mesh) override;
    TexturePtr GetTexture() const override { return mTexture; }
    bool HasEdges() const override { return true; }

private:
    TexturePtr mTexture;
};

}  // namespace cr
