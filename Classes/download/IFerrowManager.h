#pragma once

#include <map>
#include <string>

// Downloads: small files into memory, update archives onto the disk and unpacked, and digests of many files
// at once. All work is done by worker threads; results arrive on the main thread, inside Tick.
namespace ferrow {

// Receives the results of what it started: override what is of interest. One that is destroyed takes its
// downloads with it.
class IFerrowCallbackHandler {
public:
    virtual ~IFerrowCallbackHandler();

    // Each download ends with one call to one of these two. `tag` is the caller's own number.
    virtual void OnURLFileDownLoadFailedHandler(int tag, int code) {}
    virtual void OnURLFileDownLoadSucceededHandler(int tag, const std::string& content) {}
    virtual void OnURLFileDownLoadProgressHandler(double total, double downloaded) {}  // bytes

    // An archive passes through download, check and unpacking, and ends at the first failure.
    virtual void OnZipFileDownLoadFailedHandler(int code) {}
    virtual void OnZipFileDownLoadSucceededHandler(double size) {}  // bytes
    virtual void OnZipFileDownLoadProgressHandler(double total, double downloaded) {}
    virtual void OnVerifyZipFileFailedHandler() {}
    virtual void OnVerifyZipFileSucceededHandler() {}
    virtual void OnUnZipStartHandler() {}
    virtual void OnUnZipFailedHandler(int code) {}  // nothing has changed
    virtual void OnUnZipSucceededHandler() {}

    virtual void OnVerifyFileFailedHandler(const std::string& path) {}  // the first that is wrong
    virtual void OnVerifyFileSucceededHandler() {}
};

class IFerrowManager {
public:
    virtual ~IFerrowManager() = default;

    // What is set here holds for everything that is started afterwards.
    virtual void SetDocumentDir(const std::string& folder) = 0;  // ends with "/"
    virtual std::string GetDocumentDir() const = 0;
    virtual void SetAppendDownLoadZip(bool resume) = 0;  // go on with an archive that came in part
    virtual bool IsAppendDownLoadZip() const = 0;
    virtual void SetDebug(bool debug) = 0;
    virtual bool IsDebug() const = 0;
    virtual void SetLocation(bool follow) = 0;  // follow redirects
    virtual bool IsLocation() const = 0;
    virtual void SetCallbackHandler(IFerrowCallbackHandler* handler) = 0;
    virtual IFerrowCallbackHandler* GetCallbackHandler() const = 0;

    // Each starts a worker and returns 1; 0 when the system gives no thread. Several files can be on the way
    // at once, but only one archive: a second one stops the first.
    virtual int DownLoadURLFile(int tag, const std::string& url) = 0;
    virtual int DownLoadZipFile(const std::string& url, const std::string& md5) = 0;
    virtual int VerifyFileList(const std::map<std::string, std::string>& md5ByPath) = 0;

    virtual void Init() = 0;
    virtual void Tick() = 0;     // hands out the results that have come in
    virtual void destroy() = 0;  // stops everybody's downloads; nothing more is heard of them
};

// The manager that all users share, made by the first call.
IFerrowManager* CreateFerrowManager();
void DestroyFerrowManager();

// An update that was complete but interrupted while its files moved to their places is finished. To be called
// when the program starts, before anything is read from the folder "download/".
void FinishInterruptedUpdate(const std::string& documentDir);

}  // namespace ferrow
