#pragma once
#include "engine/text.h"
#include "engine/tween.h"

namespace cr {

/// An amount that counts to its next value, while the difference floats up from it.
class NumberShowAni : public Component {
public:
    NumberShowAni() = default;
    NumberShowAni(const NumberShowAni&) = delete;  // the floating copy of the text needs none

    static NumberShowAni* Get(Node* ob);  ///< of a text; added if missing

    Color mPositiveCol_{0, 1, 0, 1}, mNegativeCol_{1, 0, 0, 1};
    Vec2 mFrom_{};          ///< of the sum, where the difference appears
    float mRise_ = 30;      ///< how far it floats
    bool mIsGain_ = false;  ///< a sum that was won, with its "+"

    void InitFromNum(int64_t num);  ///< shown at once
    void SetToNum(int64_t num) { mToNum_ = num; }
    void SetCurrentAddNum(int64_t num) { mToNum_ = std::max<int64_t>(0, mFromNum_ + num); }
    int64_t GetToNum() const { return mToNum_; }
    int64_t GetFromNum() const { return mFromNum_; }

    void ShowAni();
    void ShowAni(float seconds);  ///< after a while
    void ShowAniOnlyNumber();     ///< nothing floats up

private:
    void Float(int64_t num);
    void Count(float wait);
    void Show(int64_t num);
    int64_t mFromNum_ = 0, mToNum_ = 0;
    Tween mCount_;
};

}  // namespace cr
