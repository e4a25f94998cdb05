# make run    build everything and use each model once, simulated
# make test   build and run all tests; with preset=asan or preset=tsan under the sanitizers
# make bench  build and run the benchmarks
jobs := $(shell nproc)
preset := release
packages := g++ cmake make libgtest-dev
folder = $(if $(filter release,$(preset)),build,build-$(preset))
install = apt-get install -y --no-install-recommends

.PHONY: run test bench tools

run: tools
	@echo "Building. The first time takes some minutes; build.log tells how far it is."
	@cmake -B build >build.log && cmake --build build -j$(jobs) --target host >>build.log || { cat build.log; exit 1; }
	build/bin/host

test: tools
	cmake --preset $(preset) && cmake --build $(folder) -j$(jobs)
	ctest --test-dir $(folder) --output-on-failure -j$(jobs)
	@echo "All tests passed."

bench: tools
	dpkg -s libbenchmark-dev >/dev/null 2>&1 || $(install) libbenchmark-dev
	cmake -B build -DDEDOZA_BENCH=ON && cmake --build build -j$(jobs) --target bench
	build/bin/bench

tools:
	@dpkg -s $(packages) >/dev/null 2>&1 || { test "$$(id -u)" = 0 && apt-get update && $(install) $(packages); } || \
	  { echo "Please install: $(packages)"; exit 1; }
