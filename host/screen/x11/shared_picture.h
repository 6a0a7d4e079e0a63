/*
 * Provides a pixmap to draw into on the X server and copies its content to a `QImage` through
 * shared memory, so the pixels don't travel over the connection. The constructor sets up the
 * memory on both sides, `fetch` can then be called repeatedly, and the destructor releases
 * everything, for which the display must still be open.
 */
#pragma once
#include <QImage>
#include <sys/ipc.h>
#include <sys/shm.h>
// after Qt's headers, since these define conflicting macros
#include <X11/Xutil.h>
#include <X11/extensions/XShm.h>

/// An image in memory that is shared with the X server.
class SharedMemoryImage {
public:
    SharedMemoryImage(Display *display, QSize size) : size(size), display_(display) {
        const unsigned depth = 24, width = unsigned(size.width()), height = unsigned(size.height());
        image_ = XShmCreateImage(display, DefaultVisual(display, DefaultScreen(display)), depth,
            ZPixmap, nullptr, &memory_, width, height);
        memory_.shmid =
            shmget(IPC_PRIVATE, size_t(image_->bytes_per_line) * height, IPC_CREAT | 0600);
        if (memory_.shmid < 0)
            throw std::runtime_error("Shared memory for screen captures can't be allocated");
        image_->data = memory_.shmaddr = static_cast<char *>(shmat(memory_.shmid, nullptr, 0));
        XShmAttach(display, &memory_);
        // The server must have attached the memory before its ID is removed in the next step.
        XSync(display, false);
        shmctl(memory_.shmid, IPC_RMID, nullptr);  // released when both sides have detached it
        canvas = XCreatePixmap(display, DefaultRootWindow(display), width, height, depth);
    }
    ~SharedMemoryImage() {
        XFreePixmap(display_, canvas);
        XShmDetach(display_, &memory_);
        XSync(display_, false);
        shmdt(memory_.shmaddr);
        // The memory is detached by now, so the image must not refer to it any longer.
        image_->data = nullptr;
        XDestroyImage(image_);
    }
    /// Reads the content of the pixmap.
    QImage fetch() {
        XShmGetImage(display_, canvas, image_, 0, 0, AllPlanes);
        // This image only wraps the shared memory, which the next call overwrites, so a copy is
        // returned.
        return QImage(reinterpret_cast<uchar *>(image_->data), size.width(), size.height(),
            image_->bytes_per_line, QImage::Format_RGB32)
            .copy();
    }

    const QSize size;
    Pixmap canvas;

private:
    Display *display_;
    XShmSegmentInfo memory_{};
    XImage *image_;
};
