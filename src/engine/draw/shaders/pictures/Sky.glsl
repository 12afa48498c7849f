uniform vec4 Upper;
uniform vec4 Lower;
uniform vec4 Slope; // x, y: vertical component of the view direction at the lower and upper edge

void main()
{
    float y = mix(Slope.x, Slope.y, Uv.y);
    vec3 color = mix(Lower.rgb, Upper.rgb, smoothstep(-0.05, 0.55, y));
    float stars = NightON * step(0.9985, fract(sin(dot(floor(Uv * Screen.xy / 3.0), vec2(12.99, 78.23))) * 43758.5)) * smoothstep(0.1, 0.5, y);
    Fragment = vec4(color + stars * 0.5, 1.0);
}
