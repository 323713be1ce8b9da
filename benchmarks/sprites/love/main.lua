-- 10,000 turning 32 x 32 alpha sprites, as in SpritesBenchmark.cpp. Prints the mean time of a frame. Without a window: SDL_VIDEODRIVER=offscreen.
local kFrames = 300
local sprites, image = {}, nil
local frames, start = 0, nil

function love.load()
    local pixels = love.image.newImageData(32, 32)
    pixels:mapPixel(function() return 200 / 255, 120 / 255, 40 / 255, 160 / 255 end)
    image = love.graphics.newImage(pixels)
    for i = 1, 10000 do
        sprites[i] = {math.random() * 1024, math.random() * 768, math.random() * 2 * math.pi}
    end
end

function love.update()
    start = start or love.timer.getTime()
    if frames == kFrames then
        print(("%.1f ms"):format((love.timer.getTime() - start) * 1000 / kFrames))
        love.event.quit()
    end
    frames = frames + 1
end

function love.draw()
    for _, sprite in ipairs(sprites) do
        sprite[3] = sprite[3] + math.pi / 180
        love.graphics.draw(image, sprite[1], sprite[2], sprite[3], 1, 1, 16, 16)
    end
end
