/*
 * Computes the SHA-256 of a file on a thread of its own and can write a copy in the same pass, so
 * the bytes hashed are the bytes copied. The work starts when the request is made; the owner polls
 * IsDone and then reads IsOk. Giving up the request asks the thread to stop and waits for it.
 */
#include "boot/file_check.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cstring>
#include <thread>

#include "engine/log.h"

namespace cr {
namespace {

struct File {
    File(const std::string& path, int how) : handle(open(path.c_str(), how | O_CLOEXEC, 0644)) {}
    ~File() {
        if (handle >= 0) close(handle);
    }
    const int handle;
};

// write may take only part of the bytes or be interrupted by a signal, so it is repeated until
// nothing is left.
bool WriteAll(int file, const char* bytes, ssize_t size) {
    while (size > 0) {
        const ssize_t n = write(file, bytes, size);
        if (n < 0 && errno == EINTR) continue;
        if (n <= 0) return false;
        bytes += n;
        size -= n;
    }
    return true;
}

class FileCheck : public Request {
public:
    FileCheck(std::string file, std::string sha256, std::string copyTo)
        : mFile(std::move(file)), mHash(std::move(sha256)), mCopyTo(std::move(copyTo)) {
        mThread = std::jthread([this] {
            // The result is stored before mDone is set. IsOk reads mDone first, so the plain bool
            // is not read while the thread writes it.
            mOk = Run();
            mDone = true;
        });
    }
    // Set before the members are destroyed: the jthread then joins, and the loop ends after the
    // piece in hand.
    ~FileCheck() override { mStop = true; }

    bool IsDone() const override { return mDone; }
    bool IsOk() const override { return mDone && mOk; }
    float GetProgress() const override { return mDone ? 1.f : mProgress.load(); }

private:
    bool Fail(const std::string& file, const char* why) const {
        LogError("{}: {}", file, why);
        return false;
    }

    bool Run() {
        const File in(mFile, O_RDONLY);
        struct stat info;
        if (in.handle < 0 || fstat(in.handle, &info) != 0) return Fail(mFile, std::strerror(errno));
        // Without a copy the source is opened a second time for reading, so out holds a valid
        // handle on both paths.
        const File out(mCopyTo.empty() ? mFile : mCopyTo, mCopyTo.empty() ? O_RDONLY : O_WRONLY | O_CREAT | O_TRUNC);
        if (out.handle < 0) return Fail(mCopyTo, std::strerror(errno));

        std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> sum(EVP_MD_CTX_new(), EVP_MD_CTX_free);
        EVP_DigestInit_ex(sum.get(), EVP_sha256(), nullptr);
        std::vector<char> piece(1 << 20);
        for (int64_t done = 0; !mStop;) {
            const ssize_t n = read(in.handle, piece.data(), piece.size());
            if (n < 0 && errno == EINTR) continue;
            if (n < 0) return Fail(mFile, std::strerror(errno));
            if (n == 0) break;
            EVP_DigestUpdate(sum.get(), piece.data(), n);
            if (!mCopyTo.empty() && !WriteAll(out.handle, piece.data(), n)) return Fail(mCopyTo, std::strerror(errno));
            done += n;
            // The limit holds progress at 1 should the file grow while it is read. An empty file
            // leaves the loop before this division by its size.
            mProgress = std::min(1.f, static_cast<float>(done) / static_cast<float>(info.st_size));
        }
        unsigned char hash[EVP_MAX_MD_SIZE];
        unsigned size = 0;
        EVP_DigestFinal_ex(sum.get(), hash, &size);
        std::string text;
        // Two lower-case digits a byte make 64 in all; a listed hash in capitals would not match.
        for (unsigned i = 0; i < size; ++i) text += fmt::format("{:02x}", hash[i]);
        // After a stop the hash may cover only part of the file, so it is not compared or reported
        // as wrong.
        if (mStop) return false;
        if (!mHash.empty() && text != mHash) return Fail(mFile, "its hash is not the listed one");
        // A copy counts as good only when the system has confirmed that it is written out.
        return fsync(out.handle) == 0 || Fail(mFile, std::strerror(errno));
    }

    const std::string mFile, mHash, mCopyTo;
    std::atomic<float> mProgress = 0;
    std::atomic<bool> mStop = false, mDone = false;
    bool mOk = false;
    std::jthread mThread;  ///< the last member: it ends before the rest
};

}  // namespace

std::shared_ptr<Request> CheckFile(const std::string& file, const std::string& sha256, const std::string& copyTo) {
    return std::make_shared<FileCheck>(file, sha256, copyTo);
}

}  // namespace cr
