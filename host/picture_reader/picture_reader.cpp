#include "picture_reader.h"
#include "line_finder.h"
#include "line_reader.h"
#include "line_strip.h"
#include "reading_order.h"
#include <atomic>
#include <thread>

extern "C" void omp_set_max_active_levels(int);

namespace {

class Reader : public PictureReader {
public:
    QList<ReadLine> read(const QImage &picture, std::stop_token stop) override {
        const QImage grey = picture.convertToFormat(QImage::Format_Grayscale8);
        std::vector<LineBox> lines = finder_.find(picture.convertToFormat(QImage::Format_RGB32));
        for (LineBox &line : lines) fitToText(grey, line);
        std::erase_if(lines, [](const LineBox &line) { return line.height < 6; });  // nobody could read it
        leaveOutReadings(lines);
        putInReadingOrder(lines);

        std::vector<ReadLine> read(lines.size());
        std::atomic<size_t> next = 0;
        const auto work = [&](LineReader &reader) {
            omp_set_max_active_levels(0);  // Tesseract's own threads would stand in each other's way
            for (size_t i; (i = next++) < lines.size() && !stop.stop_requested();) read[i] = reader.read(drawStrip(grey, lines[i]), lines[i].column);
        };
        std::jthread other(work, std::ref(readers_[1]));
        work(readers_[0]);
        other.join();
        std::erase_if(read, [](const ReadLine &line) { return line.text.isEmpty() || line.confidence < 0.5; });  // what only looked like text
        return {read.begin(), read.end()};
    }

private:
    const LineFinder finder_;
    LineReader readers_[2];
};

}  // namespace

extern "C" Q_DECL_EXPORT PictureReader *hirePictureReader() { return new Reader; }
