/*
 * Follows a Lua pattern through a text by backtracking and charges the work to the running script,
 * before Lua's own function does the same work unwatched. SpendOnPattern builds one Trial, whose
 * Run tries start after start until enough matches are found. Match and MatchOn call each other
 * through the helpers for repeats and captures, and a null result sends them back to try another
 * way. Look gathers the cost; a refusal, like a malformed pattern, sets mStopped, which makes
 * every level give up. Only a refusal makes the answer false.
 */
#include "engine/script_patterns.h"

#include <cctype>
#include <cstring>

#include "engine/script.h"

namespace cr {
namespace {

// Looks are handed over in batches, so that the shared step count isn't touched for each
// character.
constexpr size_t kLooksAtOnce = 4096;
constexpr int kMostDepth = 200, kMostCaptures = 32;  // Lua's own: its error follows

// An upper-case name turns the class round: for 'D' and '7' the digit test is true and the answer
// false. A name that is no class stands for itself, as in "%.".
bool IsInClass(int c, int name) {
    bool is;
    switch (std::tolower(name)) {
        case 'a':
            is = std::isalpha(c);
            break;
        case 'c':
            is = std::iscntrl(c);
            break;
        case 'd':
            is = std::isdigit(c);
            break;
        case 'g':
            is = std::isgraph(c);
            break;
        case 'l':
            is = std::islower(c);
            break;
        case 'p':
            is = std::ispunct(c);
            break;
        case 's':
            is = std::isspace(c);
            break;
        case 'u':
            is = std::isupper(c);
            break;
        case 'w':
            is = std::isalnum(c);
            break;
        case 'x':
            is = std::isxdigit(c);
            break;
        default:
            return name == c;
    }
    return std::isupper(name) ? !is : is;
}

using At = const unsigned char*;

/// [set], with `last` at its closing bracket.
bool IsInSet(int c, At p, At last) {
    // The answer for a hit: false in a set that begins with "^", where running through without a
    // hit gives true.
    const bool wanted = p[1] != '^';
    if (!wanted) ++p;
    while (++p < last) {
        if (*p == '%') {
            if (IsInClass(c, *++p)) return wanted;
        } else if (p[1] == '-' && p + 2 < last) {
            // Now at the upper end, with the lower one two behind. In "[a-]" the bracket follows
            // the minus, so the range test above fails and both characters count singly.
            p += 2;
            if (p[-2] <= c && c <= *p) return wanted;
        } else if (*p == c) {
            return wanted;
        }
    }
    return !wanted;
}

class Trial {
public:
    explicit Trial(const PatternUse& use)
        : mUse(use), mStart(Begin(use.text)), mEnd(mStart + use.text.size()), mPatternEnd(EndOf(use.pattern)) {}

    bool Run() {
        At p = Begin(mUse.pattern);
        // An empty pattern has its closing 0 here, so reading the first character is allowed.
        const bool anchored = !mUse.plain && mUse.anchors && *p == '^';
        if (anchored) ++p;
        // An empty match right where the last one ended doesn't count. With "%w*" on "abc" the
        // first match ends at 3, the empty one there is passed over, and one match is found.
        At last = nullptr;
        double found = 0;
        for (At s = mStart; !mStopped && found < mUse.most;) {
            mLevel = 0;
            mDepth = kMostDepth;
            At e = Match(s, p);
            if (e && e != last) {
                ++found;
                s = last = e;
            } else if (s < mEnd) {
                ++s;
            } else {
                break;
            }
            if (anchored) break;
        }
        // A bad pattern stops the trial too but answers true: Lua's function then runs and raises
        // its own error.
        return !mTooLong;
    }

private:
    static At Begin(std::string_view t) { return reinterpret_cast<At>(t.data()); }
    static At EndOf(std::string_view t) { return Begin(t) + t.size(); }

    /// Nothing more to find out: no steps are left, or Lua will refuse the pattern.
    At Stop() {
        mStopped = true;
        return nullptr;
    }
    // The caller must look at mStopped afterwards, since this may set it.
    void Look(size_t looks) {
        if ((mLooks += looks) < kLooksAtOnce) return;
        if (!SpendScriptSteps(mLooks)) {
            mTooLong = true;
            Stop();
        }
        mLooks = 0;
    }

    /// Behind the single character, class or set at p.
    At EndOfClass(At p) {
        const auto c = *p++;
        if (c == '%') return p == mPatternEnd ? Stop() : p + 1;
        if (c != '[') return p;
        if (*p == '^') ++p;
        // The test comes last so that a bracket in first place is a member: "[]]" is a whole set.
        // An escaped one doesn't close it either.
        do {
            if (p == mPatternEnd) return Stop();
            if (*p++ == '%' && p < mPatternEnd) ++p;
        } while (*p != ']');
        return p + 1;
    }
    bool IsOne(At s, At p, At end) {
        // Long sets cost more: one of 80 bytes takes 1 + 80 / 8 = 11 looks.
        Look(1 + static_cast<size_t>(end - p) / 8);
        if (s >= mEnd || mStopped) return false;
        if (*p == '.') return true;
        if (*p == '%') return IsInClass(*s, p[1]);
        return *p == '[' ? IsInSet(*s, p, end - 1) : *p == *s;
    }

    // Takes as many as it can, then gives them back one by one until the rest fits. For "a*ab" on
    // "aab" it takes two, fails, and succeeds with one.
    At MatchMost(At s, At p, At end) {
        ptrdiff_t n = 0;
        while (IsOne(s + n, p, end)) ++n;
        for (; n >= 0 && !mStopped; --n)
            if (At e = Match(s + n, end + 1)) return e;
        return nullptr;
    }
    // Tries the rest first and takes one more character only when that fails.
    At MatchLeast(At s, At p, At end) {
        for (;; ++s) {
            if (At e = Match(s, end + 1)) return e;
            if (!IsOne(s, p, end)) return nullptr;
        }
    }
    At MatchBalanced(At s, At p) {
        if (p + 1 >= mPatternEnd) return Stop();
        if (s >= mEnd || *s != *p) return nullptr;
        for (int open = 1; ++s < mEnd && !mStopped;) {
            Look(1);
            // The closing character is tested first, so a pair of equal characters ends at the
            // second one.
            if (*s == p[1]) {
                if (--open == 0) return s + 1;
            } else if (*s == *p) {
                ++open;
            }
        }
        return nullptr;
    }
    At MatchCaptured(At s, int digit) {
        const int i = digit - '1';
        // A reference to a capture that doesn't exist or is still open is an error in the pattern,
        // not a failed match. "%0" gives -1 and ends here too.
        if (i < 0 || i >= mLevel || mCaptures[i].length == kOpen) return Stop();
        const ptrdiff_t length = mCaptures[i].length;
        if (length == kPlace) return nullptr;
        Look(1 + static_cast<size_t>(length) / 16);
        // The length is compared first, which keeps memcmp inside the text.
        const bool same = mEnd - s >= length && !std::memcmp(mCaptures[i].start, s, static_cast<size_t>(length));
        return same ? s + length : nullptr;
    }
    At OpenCapture(At s, At p, ptrdiff_t length) {
        if (mLevel >= kMostCaptures) return Stop();
        mCaptures[mLevel++] = {s, length};
        At e = Match(s, p);
        // A failed way must leave the captures as it found them, or the next try would count this
        // one as well.
        if (!e) --mLevel;
        return e;
    }
    At CloseCapture(At s, At p) {
        int i = mLevel - 1;
        while (i >= 0 && mCaptures[i].length != kOpen) --i;
        if (i < 0) return Stop();
        // Closes the innermost capture still open. It is opened again below if the rest fails,
        // since another try may end it elsewhere.
        mCaptures[i].length = s - mCaptures[i].start;
        At e = Match(s, p);
        if (!e) mCaptures[i].length = kOpen;
        return e;
    }

    At Match(At s, At p) {
        // Bounds the recursion, and with it the stack. Plain single items go round the loop in
        // MatchOn and use up no depth.
        if (mDepth == 0) return Stop();
        --mDepth;
        s = MatchOn(s, p);
        ++mDepth;
        return s;
    }
    /// The end of the match of what is left of the pattern, or none.
    At MatchOn(At s, At p) {
        while (p != mPatternEnd) {
            if (mStopped) return nullptr;
            if (mUse.plain) {
                Look(1);
                if (s >= mEnd || *s++ != *p++) return nullptr;
                continue;
            }
            if (*p == '(') return p[1] == ')' ? OpenCapture(s, p + 2, kPlace) : OpenCapture(s, p + 1, kOpen);
            if (*p == ')') return CloseCapture(s, p + 1);
            if (*p == '$' && p + 1 == mPatternEnd) return s == mEnd ? s : nullptr;
            if (*p == '%' && p[1] == 'b') {
                if (!(s = MatchBalanced(s, p + 2))) return nullptr;
                p += 4;
                continue;
            }
            if (*p == '%' && p[1] == 'f') {
                p += 2;
                if (*p != '[') return Stop();
                At end = EndOfClass(p);
                if (!end) return nullptr;
                Look(1 + static_cast<size_t>(end - p) / 4);
                // A border lies where the character before is outside the set and the one here is
                // inside. Both ends of the text count as a 0 character.
                if (IsInSet(s == mStart ? 0 : s[-1], p, end - 1) || !IsInSet(s == mEnd ? 0 : *s, p, end - 1))
                    return nullptr;
                p = end;
                continue;
            }
            if (*p == '%' && std::isdigit(p[1])) {
                if (!(s = MatchCaptured(s, p[1]))) return nullptr;
                p += 2;
                continue;
            }
            At end = EndOfClass(p);
            if (!end) return nullptr;
            const int times = end == mPatternEnd ? 0 : *end;
            if (times == '*') return MatchMost(s, p, end);
            if (times == '-') return MatchLeast(s, p, end);
            const bool is = IsOne(s, p, end);
            // One is already taken here, so MatchMost may go down to none.
            if (times == '+') return is ? MatchMost(s + 1, p, end) : nullptr;
            if (times == '?') {
                if (is)
                    if (At e = Match(s + 1, end + 1)) return e;
                p = end + 1;
                continue;
            }
            if (!is) return nullptr;
            ++s;
            p = end;
        }
        return s;
    }

    // Negative, so that no real length can be mistaken for them.
    static constexpr ptrdiff_t kOpen = -1, kPlace = -2;
    struct Capture {
        At start;
        ptrdiff_t length;
    };

    const PatternUse& mUse;
    const At mStart, mEnd, mPatternEnd;
    Capture mCaptures[kMostCaptures];
    // Run sets both anew for each start, while the looks go on adding up.
    int mLevel = 0, mDepth = kMostDepth;
    size_t mLooks = 0;
    bool mStopped = false, mTooLong = false;
};

}  // namespace

bool SpendOnPattern(const PatternUse& use) {
    return Trial(use).Run();
}

}  // namespace cr
